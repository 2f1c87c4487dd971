import QtQuick
import Classroom.Chat
import Classroom.Samples

// Maximized, with the list of those to write to.
ChatView {
    id: view

    window: chat.window
    Component.onCompleted: {
        chat.talk();
        chat.maximize();
        chat.window.showReceiverList();
    }

    SampleChat { id: chat }
}

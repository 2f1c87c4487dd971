import QtQuick
import Classroom.Chat
import Classroom.Samples

// Maximized, with the list of those to write to and of those who have written.
ChatView {
    id: view

    window: chat.window
    Component.onCompleted: {
        chat.talk();
        chat.notice();
        chat.farewell();
        chat.maximize();
        chat.window.showReceiverList();
    }

    SampleChat { id: chat }
}

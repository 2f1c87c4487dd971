import QtQuick
import Classroom.Chat
import Classroom.Samples
import Classroom.Skins

// As it stands beside the whiteboard: in use, empty, with a private message, and closed.
Row {
    spacing: Theme.gapSmall

    component Sample: Rectangle {
        property var prepare
        width: 244
        height: parent.height
        color: Theme.surface

        SampleChat { id: chat }
        ChatView {
            anchors.fill: parent
            window: chat.window
        }
        Component.onCompleted: prepare(chat)
    }
    Sample { prepare: chat => chat.talk() }
    Sample { prepare: chat => { chat.talk(); chat.window.draft = "" } }
    Sample { prepare: chat => { chat.talk(); chat.notice() } }
    Sample { prepare: chat => chat.block() }
}

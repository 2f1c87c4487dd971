import QtQuick
import QtQuick.Layouts
import Classroom.Chat
import Classroom.Frame
import Classroom.Shell
import Classroom.Skins

// The title bar of the chat. A presenter turns the chat of the others off and on there.
RowLayout {
    id: bar

    required property ChatContainer window

    spacing: 0

    PlainText {
        text: Texts.chatTitle
        font { family: Theme.family; pixelSize: 15; weight: Font.Bold }
        color: Theme.inkSoft
    }
    TitleButton { // private words are read in the large window, which has their number where they are chosen
        visible: !bar.window.choosesReceiver && bar.window.unread > 0
        text: Texts.chatUnread
        onClicked: bar.window.openUnread()

        contentItem: Item {
            Badge {
                anchors { left: parent.left; leftMargin: Theme.gapSmall; verticalCenter: parent.verticalCenter }
                text: bar.window.unread || ""
            }
        }
    }
    Item { Layout.fillWidth: true }
    TitleButton {
        visible: bar.window.presenter
        skin: "enaDisChatStyle"
        checked: !bar.window.allowAttendeeChat
        text: bar.window.allowAttendeeChat ? Texts.chatTurnOff : Texts.chatTurnOn
        onClicked: bar.window.switchAttendeeChat()
    }
}

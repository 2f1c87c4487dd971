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
    Badge { // private words are read in the large window, which has it where they are chosen
        text: bar.window.choosesReceiver ? "" : bar.window.unread || ""
        Accessible.role: Accessible.StaticText
        Accessible.name: Texts.chatUnread
        Layout.leftMargin: Theme.gapSmall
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

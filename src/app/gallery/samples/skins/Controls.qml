import QtQuick
import QtQuick.Layouts
import Classroom.Skins

Item {
    GridLayout {
        anchors { fill: parent; margins: Theme.gapLarge }
        columns: 4
        columnSpacing: Theme.gapLarge
        rowSpacing: Theme.gap

        PrimaryButton { text: "Join class" }
        SecondaryButton { text: "Try again"; icon.name: "refresh" }
        QuietButton { text: "Forgot password?" }
        DangerButton { text: "End class" }

        PrimaryButton { text: "Join class"; enabled: false }
        SecondaryButton { text: "Try again"; enabled: false }
        PrimaryButton { text: "Signing in"; busy: true }
        DangerButton { text: "End class"; enabled: false }

        Tick { text: "Remember me"; checked: true }
        Tick { text: "Notify me" }

        PlayerSlider { value: 0.6 }
        Spinner {}

        Row {
            IconButton { icon.name: "mic"; text: "Microphone" }
            IconButton { icon.name: "pan_tool"; text: "Raise hand"; checked: true }
            IconButton { icon.name: "chat_bubble"; text: "Chat"; badge: "12" }
            IconButton { icon.name: "videocam"; text: "Camera"; enabled: false }
        }
        Row {
            spacing: Theme.gapSmall
            Avatar { name: "Ana Lopes" }
            Avatar { name: "Ben" }
            Avatar { name: "محمد علي" }
        }
        TabStrip {
            Layout.columnSpan: 2
            tabs: ["Live", "Past classes", "Files"]
            currentIndex: 1
        }

        TextEntry { label: "User name"; text: "ana.lopes"; Layout.fillWidth: true }
        TextEntry { label: "Password"; text: "secret"; secret: true; Layout.fillWidth: true }
        TextEntry { label: "Class link"; error: "This link does not lead to a class."; text: "http://"; Layout.fillWidth: true }
        TextEntry { label: "Your name"; placeholderText: "As others see it"; Layout.fillWidth: true }

        Card {
            Layout.columnSpan: 2
            Layout.fillWidth: true
            padding: 0
            contentItem: Column {
                ListRow {
                    width: parent.width
                    text: "Algebra, lesson 7"
                    detail: "Today, 10:30"
                    leading: Avatar { name: "Ana Lopes" }
                    SecondaryButton { text: "Join" }
                }
                ListRow { width: parent.width; text: "Whiteboard 2"; icon.name: "dashboard"; highlighted: true }
            }
        }
        CallOut {
            Layout.columnSpan: 2
            contentItem: PlainText { text: "Pick a colour" }
        }
    }
}

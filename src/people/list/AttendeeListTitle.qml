import QtQuick
import QtQuick.Layouts
import Classroom.AttendeeList
import Classroom.Frame
import Classroom.Shell
import Classroom.Skins

// The title bar of the list: how many are in it. A presenter sees there how many hands are up, and looks at them
// alone.
RowLayout {
    id: bar

    required property AttendeeListLayer window

    spacing: 0

    PlainText {
        text: bar.window.title
        font { family: Theme.family; pixelSize: 15; weight: Font.Bold }
        color: Theme.inkSoft
        Layout.fillWidth: true
    }
    TitleButton {
        id: hands
        visible: bar.window.raisedHands !== ""
        checked: bar.window.raisedHandsOnly
        skin: "raisehand_attendee_list_style"
        text: Texts.rhShow
        onClicked: checked ? bar.window.showEverybody() : bar.window.showRaiseHandView()

        Badge {
            text: hands.checked ? "" : bar.window.raisedHands
            anchors { right: parent.right; top: parent.top; margins: 2 }
        }
    }
}

import QtQuick
import QtQuick.Layouts
import Classroom.Skins

// Controls while they are pressed, hold the keyboard, are switched off, or stand on the dark frame of a class.
Column {
    spacing: Theme.gapLarge
    padding: Theme.gapLarge

    Grid {
        columns: 6
        spacing: Theme.gapLarge
        verticalItemAlignment: Grid.AlignVCenter

        PlainText { text: "Pressed"; font: Theme.heading }
        PrimaryButton { text: "Join"; down: true }
        SecondaryButton { text: "Join"; down: true }
        QuietButton { text: "Join"; down: true }
        DangerButton { text: "End"; down: true }
        IconButton { icon.name: "mic"; down: true }

        PlainText { text: "Pressed"; font: Theme.heading }
        Tick { text: "Tick"; checked: true; down: true }
        Tick { text: "Tick"; down: true }
        Repeater { model: 3; Item { width: 1; height: 1 } }

        PlainText { text: "Off"; font: Theme.heading }
        Tick { text: "Tick"; checked: true; enabled: false }
        Tick { text: "Tick"; enabled: false }
    }

    Row {
        spacing: Theme.gapLarge
        TextEntry { label: "Off"; text: "Ana Lopes"; enabled: false; width: 220 }
        PrimaryButton {
            text: "With the keyboard"
            anchors.bottom: parent.bottom
            Window.onActiveChanged: forceActiveFocus(Qt.TabFocusReason)
        }
        Column {
            spacing: Theme.gap
            Stepper { value: 3; from: 1; to: 8 }
            ProgressLine { value: 0.4 }
        }
    }

    Rectangle {
        width: 976
        height: Theme.bar
        color: Theme.stage

        RowLayout {
            anchors { fill: parent; leftMargin: Theme.gap; rightMargin: Theme.gap }
            PlainText { text: "Algebra, lesson 7"; font: Theme.heading; color: Theme.inkOnStage; Layout.fillWidth: true }
            IconButton { onStage: true; icon.name: "mic" }
            IconButton { onStage: true; icon.name: "videocam"; checked: true }
            IconButton { onStage: true; icon.name: "people"; badge: "3" }
            IconButton { onStage: true; icon.name: "pan_tool"; enabled: false }
        }
    }

    Row {
        spacing: Theme.gapHuge
        CallOut { edge: Qt.BottomEdge; tip: 0; contentItem: PlainText { text: "Tip below, at the start" } }
        CallOut { edge: Qt.LeftEdge; contentItem: PlainText { text: "Tip at the left" } }
        CallOut { edge: Qt.RightEdge; contentItem: PlainText { text: "Tip at the right" } }
        PullDown {
            model: ["Front camera", "Back camera", "No camera"]
            Window.onActiveChanged: if (Window.active) popup.open()
        }
    }
}

import QtQuick
import QtQuick.Layouts
import Classroom.Skins

Item {
    DialogFrame {
        shown: true
        closable: true
        title: "Add a whiteboard"

        TextEntry { label: "Name"; text: "Homework"; Layout.fillWidth: true }
        Tick { text: "Pupils may write on it"; checked: true; Layout.fillWidth: true }
        actions: [
            QuietButton { text: "Cancel" },
            PrimaryButton { text: "Add" }
        ]
    }
}

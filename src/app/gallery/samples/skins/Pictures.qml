import QtQuick
import Classroom.Skins

Rectangle {
    color: "#9AA6BD"

    Flow {
        anchors { fill: parent; margins: 20 }
        spacing: 14

        Repeater {
            model: ["btnNoGreen", "btnOneGreen", "btnTwoGreen", "btnThreeGreen", "btnFourGreen", "btnErrorIcon",
                "btnSuccessIcon", "btnAlertIcon", "blueInfoIcon", "imgSmallTavloLogo", "imgGuestLgn",
                "mc_AvoidHearingEcho", "handCursorClass"]
            Rectangle {
                required property string modelData
                width: 110
                height: 110
                radius: Theme.radius
                color: modelData.endsWith("Green") ? Theme.stage : Theme.surface
                Picture { anchors.centerIn: parent; width: 84; height: 84; name: parent.modelData }
            }
        }
        Repeater {
            model: 16
            Picture { required property int index; width: 110; height: 110; name: "logoClass" + (index + 1) }
        }
    }
}

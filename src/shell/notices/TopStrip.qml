import QtQuick
import Classroom.Skins
import Classroom.Notices

Item {
    id: view

    required property MsgStrip strip
    readonly property bool hasIcon: strip.icon !== ""
    readonly property rect box: strip.box(Qt.size(width, height))

    Rectangle {
        id: sheet
        x: view.box.x
        y: view.box.y
        width: view.box.width
        height: view.box.height
        radius: Theme.radiusSmall
        color: !view.strip.error ? Theme.successSoft : view.hasIcon ? Theme.warningSoft : Theme.dangerSoft
        border.width: 1
        border.color: view.strip.error ? (view.hasIcon ? "#FBD266" : "#F7C2BF")
            : view.hasIcon ? "#7FAC59" : "#97D325"

        Picture {
            anchors { left: parent.left; leftMargin: 10; verticalCenter: parent.verticalCenter }
            width: 24
            height: 24
            name: view.strip.icon
        }
        PlainText {
            anchors { fill: parent; leftMargin: view.hasIcon ? 44 : 12; rightMargin: 12 }
            text: view.strip.text.trim()
            font.pixelSize: 15
            minimumPixelSize: 12
            fontSizeMode: Text.Fit
            wrapMode: Text.Wrap
            elide: Text.ElideRight
            verticalAlignment: Text.AlignVCenter
        }
    }

    // The same words once more are news again.
    NumberAnimation {
        target: sheet
        property: "scale"
        from: 0.8
        to: 1
        duration: Theme.calm
        easing.type: Easing.OutBack
        running: true
    }
}

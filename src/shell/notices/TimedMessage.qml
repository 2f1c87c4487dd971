import QtQuick
import Classroom.Skins
import Classroom.Notices

Item {
    id: view

    required property MsgStrip strip
    readonly property rect box: strip.box(Qt.size(width, height), words.implicitWidth, words.height)

    Item {
        id: sheet
        readonly property int radius: view.strip.central ? Theme.radius : 0
        // Even sizes end on whole pixels at density 240 too.
        x: 2 * Math.round(view.box.x / 2)
        y: 2 * Math.round(view.box.y / 2)
        width: 2 * Math.round(view.box.width / 2)
        height: 2 * Math.round(view.box.height / 2)

        // Gradients in round corners come out jagged in software, so the round ends are plain.
        Rectangle {
            width: parent.width
            height: parent.height / 2
            radius: sheet.radius
            color: "#626C87"
        }
        Rectangle {
            y: parent.height - height
            width: parent.width
            height: parent.height / 2
            radius: sheet.radius
            color: "#3B486A"
        }
        Rectangle {
            anchors { fill: parent; topMargin: sheet.radius; bottomMargin: sheet.radius }
            gradient: Gradient {
                GradientStop { position: 0; color: "#626C87" }
                GradientStop { position: 1; color: "#3B486A" }
            }
        }
        Rectangle {
            anchors.fill: parent
            radius: sheet.radius
            color: "transparent"
            border.width: 2
            border.color: "#80F5F5F5"
        }
    }
    PlainText {
        id: words
        x: view.box.x + (view.box.width - width) / 2
        y: view.box.y + (view.box.height - height) / 2
        width: Math.min(implicitWidth, 385)
        topPadding: 10
        bottomPadding: 10
        text: view.strip.text
        color: Theme.inkOnStage
        wrapMode: Text.Wrap
        horizontalAlignment: Text.AlignHCenter
    }
}

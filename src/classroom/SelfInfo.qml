import QtQuick
import QtQuick.Layouts
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// The figures of the user's own connection.
GridLayout {
    id: info

    required property ConnectionQuality quality

    columns: 2
    columnSpacing: Theme.gap
    rowSpacing: Theme.gapSmall

    component Caption: PlainText { font: Theme.small; color: Theme.inkSoft }
    component Figure: PlainText {
        font: Theme.small
        horizontalAlignment: Text.AlignRight
        Layout.fillWidth: true
    }

    Caption { text: Texts.uploadLabel }
    Figure { text: info.quality.upload || "–" }
    Caption { text: Texts.downloadLabel }
    Figure { text: info.quality.download || "–" }
    Caption { text: Texts.latencyLabel }
    Rectangle { // the colours of the delay are made for a dark ground
        implicitWidth: latency.implicitWidth + 2 * Theme.gapSmall
        implicitHeight: latency.implicitHeight + Theme.gapTiny
        radius: Theme.radiusSmall
        color: Theme.stageDeep
        Layout.alignment: Qt.AlignRight

        Figure {
            id: latency
            anchors.centerIn: parent
            text: info.quality.latency || "–"
            color: info.quality.latency === "" ? Theme.inkOnStage : ["#2ECD05", "#F2C100", "#FF0000"][info.quality.grade]
        }
    }
}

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
    Figure {
        text: info.quality.latency || "–"
        font.bold: true
        color: info.quality.latency === "" ? Theme.ink : ["#2ECD05", "#F2C100", "#FF0000"][info.quality.grade]
    }
}

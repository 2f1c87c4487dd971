import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// A bar for each option: how much of the class has chosen it.
ListView {
    id: view

    required property TabViewer results
    property int chosen: -1 // whose tip shows

    model: results.options
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    readonly property real room: height / Math.max(1, count) // few options have thick bars
    spacing: Math.min(18, Math.max(4, room - 46))
    T.ScrollBar.vertical: ScrollMark {}

    delegate: Item {
        id: row

        required property int index
        required property string text
        required property int optionNumUsers
        required property real optionAttempted
        required property string percent

        width: view.width - 12
        height: Math.min(84, Math.max(46, view.room - view.spacing))
        z: tip.visible ? 1 : 0
        Accessible.role: Accessible.StaticText
        Accessible.name: Texts.option + " " + (index + 1) + ": " + text + ", " + percent + "%, " + optionNumUsers

        OptionMark {
            id: mark
            number: row.index + 1
            anchors.verticalCenter: parent.verticalCenter
            anchors.left: parent.left
        }
        ForeignText {
            Accessible.ignored: true
            words: row.text.replace(/\s+/g, " ")
            font: Theme.label
            anchors { left: mark.right; leftMargin: 12; right: figures.left; rightMargin: 12 }
        }
        PlainText {
            id: figures
            Accessible.ignored: true
            text: row.percent + "% · " + row.optionNumUsers
            font: Theme.label
            color: Theme.inkSoft
            anchors.right: parent.right
        }
        Rectangle {
            anchors { left: mark.right; leftMargin: 12; right: parent.right; bottom: parent.bottom; bottomMargin: 2 }
            height: row.height - 28
            radius: 9
            color: Theme.surfaceSunken

            Rectangle {
                anchors { left: parent.left; top: parent.top; bottom: parent.bottom }
                width: row.optionNumUsers > 0 ? Math.max(18, parent.width * Math.min(1, row.optionAttempted / 100)) : 0
                radius: 9
                color: PollColours.of(row.index + 1)
                Behavior on width { NumberAnimation { duration: 2 * Theme.calm; easing.type: Easing.OutCubic } }
            }
        }
        TapHandler { onTapped: view.chosen = view.chosen === row.index ? -1 : row.index }
        ResultTip {
            id: tip
            visible: view.chosen === row.index
            anchors.horizontalCenter: parent.horizontalCenter
            y: row.index < 2 ? parent.height + 2 : -height - 2
            width: Math.min(420, parent.width)
            text: Texts.optContent + " " + row.text + "\n" + Texts.pollPercent + " " + row.percent + "% (" + Texts.pollUsers + " "
                + row.optionNumUsers + ")"
        }
    }
}

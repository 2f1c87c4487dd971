import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The votes as a pie, with a legend that says which wedge is whose.
Item {
    id: view

    required property TabViewer results

    PieChart {
        id: pie
        width: Math.min(parent.height, parent.width * 0.5)
        height: width
        anchors { left: parent.left; verticalCenter: parent.verticalCenter }
        votes: view.results.votes
        colours: PollColours.colorArr
        Accessible.role: Accessible.Chart
        Accessible.name: Texts.pollPie

        PlainText {
            anchors.centerIn: parent
            width: parent.width * 0.7
            visible: view.results.answers === 0
            text: Texts.pollNobody
            color: Theme.inkSoft
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
        NumberAnimation on opened {
            from: 0
            to: 1
            duration: Theme.animated ? 600 : 0
            easing.type: Easing.OutCubic
        }
        TapHandler {
            onTapped: point => {
                const option = pie.optionAt(point.position.x, point.position.y);
                pie.chosen = option === pie.chosen ? 0 : option;
            }
        }
    }
    ListView {
        id: legend
        anchors { left: pie.right; leftMargin: Theme.gapLarge; right: parent.right; verticalCenter: parent.verticalCenter }
        height: Math.min(contentHeight, parent.height)
        model: view.results.options
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: ScrollMark {}

        delegate: T.ItemDelegate {
            id: row

            required property int index
            required text
            required property int optionNumUsers
            required property string percent
            readonly property bool chosen: pie.chosen === index + 1

            width: legend.width
            height: chosen ? Math.max(44, words.implicitHeight + 12) : 44
            Accessible.name: Texts.option + " " + (index + 1) + ": " + text + ", " + optionNumUsers
            onClicked: pie.chosen = chosen ? 0 : index + 1

            background: Rectangle {
                radius: Theme.radius
                color: row.chosen ? Theme.accentSoft : "transparent"
            }
            contentItem: Item {
                OptionMark {
                    id: mark
                    anchors { left: parent.left; leftMargin: 8; verticalCenter: parent.verticalCenter }
                    number: row.index + 1
                }
                ForeignText {
                    id: words
                    Accessible.ignored: true
                    anchors {
                        left: mark.right; leftMargin: 10; right: count.left; rightMargin: 10
                        verticalCenter: parent.verticalCenter
                    }
                    // The chosen one says it all.
                    words: row.chosen ? row.text + "\n" + Texts.pollPercent + " " + row.percent + "% (" + Texts.pollUsers + " "
                        + row.optionNumUsers + ")" : row.text.replace(/\s+/g, " ")
                    font: Theme.label
                    wrapMode: row.chosen ? Text.Wrap : Text.NoWrap
                }
                PlainText {
                    id: count
                    Accessible.ignored: true
                    anchors { right: parent.right; rightMargin: 12; verticalCenter: parent.verticalCenter }
                    text: row.optionNumUsers
                    font: Theme.heading
                }
            }
        }
    }
}

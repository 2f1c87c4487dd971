import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// Who has answered what; all of them, or those of one option.
Item {
    id: view

    required property TabViewer results

    Connections {
        target: view.results
        function onCounted() { Qt.callLater(list.positionViewAtEnd) } // the newest vote
    }

    component Filter: Tick {
        property int option
        width: filters.hasTwoRows ? Math.floor(filters.width / 4) : implicitWidth
        checked: view.results.filter === option
        font: Theme.label
        onClicked: view.results.chooseFilter(option)
    }

    Flow {
        id: filters
        readonly property bool hasTwoRows: view.results.votes.length > 4
        width: parent.width
        spacing: hasTwoRows ? 0 : Theme.gap

        Filter {
            option: 0
            text: Texts.chatEverybody + " (" + view.results.answers + ")"
        }
        Repeater {
            model: view.results.options
            Filter {
                required property int index
                required property int optionNumUsers
                option: index + 1
                text: Texts.option + " " + option + " (" + optionNumUsers + ")"
            }
        }
    }
    ListView {
        id: list
        anchors { fill: parent; topMargin: filters.height + 6 }
        model: view.results.voters
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: ScrollMark {}

        delegate: Item {
            id: row

            required property string userName
            required property var optionNum
            readonly property int option: Number(optionNum)

            width: list.width
            height: 52

            Avatar {
                id: picture
                size: 36
                name: row.userName
                anchors { left: parent.left; leftMargin: 4; verticalCenter: parent.verticalCenter }
            }
            ForeignText {
                words: row.userName
                font: Theme.label
                width: (parent.width - picture.width) * 0.45
                anchors { left: picture.right; leftMargin: 12; verticalCenter: parent.verticalCenter }
            }
            OptionMark {
                id: mark
                number: row.option
                anchors { left: parent.left; leftMargin: parent.width * 0.52; verticalCenter: parent.verticalCenter }
            }
            PlainText {
                text: view.results.textOf(row.option).replace(/\s+/g, " ")
                color: Theme.inkSoft
                anchors {
                    left: mark.right; leftMargin: 10; right: parent.right; rightMargin: 14
                    verticalCenter: parent.verticalCenter
                }
            }
            Rectangle {
                width: parent.width
                height: 1
                anchors.bottom: parent.bottom
                color: Theme.line
            }
        }
        PlainText {
            anchors.centerIn: parent
            visible: list.count === 0
            text: Texts.pollNobody
            color: Theme.inkSoft
        }
    }
}

import QtQuick
import QtQuick.Layouts
import Classroom.AttendeeList
import Classroom.Shell
import Classroom.Skins

// One person of the list. Who hands controls over has them at the end of the row.
Rectangle {
    id: row

    required property AttendeeListLayer window
    required property int index
    required property var person

    implicitHeight: 60
    color: person.raisedHand ? "#E5FFC2" : Theme.surface

    Rectangle {
        width: parent.width - 2 * Theme.gap
        x: Theme.gap
        height: 1
        anchors.bottom: parent.bottom
        color: Theme.line
    }
    RowLayout {
        anchors { fill: parent; leftMargin: 12; rightMargin: 8 }
        spacing: 0

        RowLayout {
            spacing: 0
            Layout.fillHeight: true

            TapHandler { // not beside the controls, some of which take no taps
                enabled: tick.visible && tick.enabled
                onTapped: row.window.select(row.index, !row.person.selected)
            }
            Tick {
                id: tick
                visible: row.window.raisedHandsOnly
                enabled: row.person.selectable
                checked: row.person.selected
                Accessible.name: row.person.name
                onToggled: row.window.select(row.index, checked)
                Layout.rightMargin: -10 // the finger may take some of the picture's room
            }
            PersonPicture {
                name: row.person.name
                look: row.person.picture
                Layout.rightMargin: 12
            }
            ColumnLayout {
                spacing: 2

                ForeignText {
                    words: row.person.name
                    wrapMode: Text.Wrap
                    elide: Text.ElideRight
                    maximumLineCount: 2
                    font { family: Theme.family; pixelSize: 15 }
                    Layout.fillWidth: true
                }
                PlainText {
                    visible: row.person.presenter
                    text: Texts.presenterLabel
                    font: Theme.small
                    color: Theme.accent
                    Layout.fillWidth: true
                }
            }
        }
        Repeater {
            model: row.window.handsOver && !row.person.presenter ? ["video", "audio", "writing"] : []

            ControlButton {
                required property string modelData
                person: row.person.name
                control: row.person[modelData]
                onClicked: row.window.tapControl(row.index, modelData)
            }
        }
    }
}

import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.AttendeeList
import Classroom.Shell
import Classroom.Skins

// Who is in the class; or, for a presenter, only those whose hand is up.
ColumnLayout {
    id: view

    required property AttendeeListLayer window

    spacing: 0

    Rectangle {
        visible: !view.window.raisedHandsOnly
        implicitHeight: 60
        color: Theme.accentSoft
        Layout.fillWidth: true

        RowLayout {
            anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
            spacing: 12

            PersonPicture {
                name: view.window.me.name
                look: view.window.me.picture
            }
            PlainText {
                text: "\u2068" + view.window.me.name + "\u2069 (" + Texts.alYou + ")"
                font: Theme.label
                Accessible.role: Accessible.StaticText
                Accessible.name: text
                Layout.fillWidth: true
            }
        }
    }
    ListView {
        id: list
        clip: true
        model: view.window.attendees
        boundsBehavior: Flickable.StopAtBounds
        Layout.fillWidth: true
        Layout.fillHeight: true
        T.ScrollBar.vertical: ScrollMark {}

        delegate: PersonRow {
            width: list.width
            window: view.window
        }

        PlainText {
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.gap
            visible: list.count === 0
            text: Texts.alNobody
            color: Theme.inkSoft
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
        Rectangle { // lies on a row: none may move beneath the finger that has just tapped
            parent: list
            visible: notice.text !== ""
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: notice.height
            color: Theme.dangerSoft

            MouseArea { anchors.fill: parent }
            PlainText {
                id: notice
                width: parent.width
                text: view.window.notice
                color: Theme.danger
                font: Theme.small
                wrapMode: Text.Wrap
                padding: 12
            }
        }
    }
    RowLayout {
        visible: view.window.raisedHandsOnly
        spacing: Theme.gapSmall
        Layout.margins: 12

        SecondaryButton {
            text: Texts.rhShowAll
            onClicked: view.window.showEverybody()
            Layout.fillWidth: true
        }
        PrimaryButton {
            text: Texts.rhAcknowledge
            enabled: view.window.selected > 0
            onClicked: view.window.acknowledge()
            Layout.fillWidth: true
        }
    }
}

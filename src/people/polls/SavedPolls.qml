import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The polls that a presenter has saved, to be edited, deleted or published.
Item {
    id: view

    required property CreatePoll author
    readonly property bool deleting: author.toDelete >= 0

    implicitWidth: 640
    implicitHeight: 520

    ListView {
        id: list

        function begin() {
            forceLayout();
            if (view.author.scrollsToEnd)
                positionViewAtEnd();
            else
                contentY = originY + Math.max(0, Math.min(view.author.scrllPos, contentHeight - height));
        }
        Component.onCompleted: begin()
        Connections {
            target: view.author
            function onListBuilt() { list.begin() }
        }

        anchors { fill: parent; leftMargin: Theme.gapSmall; rightMargin: Theme.gapSmall; bottomMargin: bar.height }
        model: view.author.savedPolls
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        enabled: !view.deleting
        T.ScrollBar.vertical: ScrollMark {}

        delegate: Item {
            id: row

            required property int index
            required property string label

            width: list.width
            opacity: view.deleting && view.author.toDelete !== index ? 0.35 : 1
            height: line.implicitHeight + 24

            RowLayout {
                id: line
                anchors {
                    left: parent.left; leftMargin: Theme.gap
                    right: parent.right; rightMargin: Theme.gap
                    verticalCenter: parent.verticalCenter
                }
                spacing: 4

                PlainText {
                    text: (row.index + 1) + "."
                    font: Theme.label
                    color: Theme.inkSoft
                    Layout.minimumWidth: 30
                }
                PlainText {
                    text: row.label
                    wrapMode: Text.Wrap
                    maximumLineCount: 3
                    elide: Text.ElideRight
                    Layout.fillWidth: true
                }
                IconButton {
                    text: Texts.pollEdit + " " + (row.index + 1)
                    icon.name: "edit"
                    onClicked: view.author.editSaved(row.index)
                }
                IconButton {
                    text: Texts.pollDelete + " " + (row.index + 1)
                    icon.name: "delete"
                    onClicked: view.author.deleteSaved(row.index, list.contentY - list.originY)
                }
                SecondaryButton {
                    text: Texts.pollPublish
                    onClicked: view.author.publishSaved(row.index)
                }
            }
            Rectangle {
                height: 1
                anchors { left: line.left; right: line.right; bottom: parent.bottom }
                color: Theme.line
            }
        }
    }
    PollBar {
        id: bar

        PrimaryButton {
            visible: !view.deleting
            text: Texts.pollNew
            icon.name: "add"
            onClicked: view.author.newPoll(true)
        }
        DangerButton {
            visible: view.deleting
            text: Texts.pollDelete
            onClicked: view.author.confirmDeletion(true)
        }
        QuietButton {
            visible: view.deleting
            text: Texts.cancelLabel
            onClicked: view.author.confirmDeletion(false)
        }
        PlainText {
            visible: view.deleting
            text: Texts.pollDeleteAsk
            font: Theme.label
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}

import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Skins
import Classroom.Shell
import Classroom.Notices

// Something to wait for, and a way to look at once. It stands where the strip has its box.
Item {
    id: view

    required property MsgStrip strip
    property bool busy: false
    property string problem // of the last look
    readonly property rect box: strip.form === MsgStrip.Information
        ? strip.box(Qt.size(width, height)) : Qt.rect(0, 0, 0, 0)

    Card {
        id: sheet
        x: (view.width - width) / 2
        y: Math.max(Theme.bar + Theme.gap, view.box.y + (view.box.height - height) / 2)
        width: Math.min(520, view.box.width)
        padding: Theme.gapHuge

        contentItem: ColumnLayout {
            spacing: Theme.gap

            Rectangle {
                implicitWidth: 72
                implicitHeight: 72
                radius: 36
                color: Theme.accentSoft
                Layout.alignment: Qt.AlignHCenter

                Icon {
                    anchors.centerIn: parent
                    name: "schedule"
                    size: 36
                    color: Theme.accent
                }
            }
            // Both texts may come with the class, as long as its presenter likes.
            Flickable {
                implicitHeight: Math.min(words.height, view.height - 360) // all else fits beside it
                contentHeight: words.height
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                Layout.fillWidth: true
                T.ScrollBar.vertical: ScrollMark {}

                Column {
                    id: words
                    width: parent.width
                    spacing: Theme.gap

                    PlainText {
                        width: parent.width
                        text: view.strip.text
                        font: Theme.title
                        wrapMode: Text.Wrap
                        horizontalAlignment: Text.AlignHCenter
                    }
                    PlainText {
                        width: parent.width
                        text: view.strip.description
                        color: Theme.inkSoft
                        wrapMode: Text.Wrap
                        horizontalAlignment: Text.AlignHCenter
                    }
                }
            }
            PlainText {
                text: view.busy ? Texts.lookingForClass : view.problem
                color: view.busy ? Theme.inkSoft : Theme.danger
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
                Layout.fillWidth: true
            }
            PrimaryButton {
                text: Texts.tryLabel
                skin: "BtnTryAgnSkin"
                busy: view.busy
                enabled: view.strip.tryEnabled
                Layout.alignment: Qt.AlignHCenter
                onClicked: view.strip.tryPressed()
            }
        }
    }
}

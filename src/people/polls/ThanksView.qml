import QtQuick
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The vote is on its way: a moment to enjoy.
Item {
    id: view

    property string answer
    property real burst: 1 // 0 to 1: how far the confetti has flown

    onVisibleChanged: if (visible && Theme.animated) fly.restart()
    NumberAnimation on burst {
        id: fly
        running: false
        from: 0
        to: 1
        duration: 700
        easing.type: Easing.OutBack
    }

    Column {
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.gapLarge
        spacing: Theme.gap

        Item {
            width: parent.width
            height: 132

            Repeater {
                model: 18
                Rectangle {
                    required property int index
                    readonly property real angle: index * Math.PI / 9
                    readonly property real distance: view.burst * (index % 2 === 0 ? 62 : 80)
                    readonly property real size: index % 3 === 0 ? 10 : 7
                    width: size
                    height: size
                    radius: index % 3 === 1 ? 1 : size / 2
                    rotation: index * 40
                    color: PollColours.of(index + 1)
                    x: parent.width / 2 + distance * 1.25 * Math.sin(angle) - size / 2
                    y: parent.height / 2 - distance * 0.75 * Math.cos(angle) - size / 2
                }
            }
            Rectangle {
                anchors.centerIn: parent
                width: 80
                height: 80
                radius: 40
                scale: 0.4 + 0.6 * view.burst
                color: Theme.success

                Icon {
                    anchors.centerIn: parent
                    name: PollEmbedIcons.mc_pollThanks
                    size: 52
                    color: Theme.inkOnAccent
                }
            }
        }
        PlainText {
            text: Texts.thanksForVote
            font: Theme.title
            width: parent.width
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
        ForeignText {
            words: Texts.optContent + " " + view.answer
            color: Theme.inkSoft
            width: parent.width
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
            horizontalAlignment: Text.AlignHCenter
        }
    }
}

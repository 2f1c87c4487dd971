import QtQuick
import QtQuick.Templates as T
import Classroom.Live
import Classroom.Media as Media
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// One large video; below it the names of all others to choose from, in a corner oneself.
Rectangle {
    id: view

    required property LiveVideoContainer window
    readonly property VideoReceivingContainer big: window.big
    readonly property bool hasStrip: window.strip.hasChoice && !window.isMaximized

    color: "#11151F"

    Item {
        id: area
        width: parent.width
        height: parent.height - (view.hasStrip ? strip.height : 0)
        onWidthChanged: view.window.inset.resize(width, height)
        onHeightChanged: view.window.inset.resize(width, height)

        VideoHolder {
            readonly property size fitted: view.window.fitted(area.width, area.height)
            anchors.centerIn: parent
            width: fitted.width
            height: fitted.height
            holder: view.big
            isLarge: view.window.isMaximized
        }

        Row { // who it is, beside the own picture if that stands below
            readonly property string corner: view.window.isInsetShown && !view.window.inset.isFolded ? view.window.inset.corner : ""
            readonly property real taken: view.window.inset.rectangle.width + 4
            x: 4 + (corner === "bottomLeft" ? taken : 0)
            anchors.bottom: parent.bottom
            height: 44
            visible: !view.big.isNobody

            T.Button {
                id: pause
                width: 44
                height: 44
                visible: !view.big.isOwn
                enabled: !view.big.isStopped
                text: view.big.isPaused ? Texts.playVideoLabel : Texts.pauseVideoLabel
                onClicked: view.window.playPause(view.big)
                background: Item {
                    Rectangle {
                        anchors.centerIn: parent
                        width: 30
                        height: 30
                        radius: 15
                        color: pause.down ? Theme.stageLine : "#B3111827"
                    }
                }
                contentItem: Item {
                    Icon {
                        anchors.centerIn: parent
                        name: view.big.isPaused ? "play_arrow" : "pause"
                        size: 20
                        color: Theme.inkOnStage
                        opacity: pause.enabled ? 1 : 0.4
                    }
                }
            }
            Rectangle {
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(name.implicitWidth, area.width - parent.x - (pause.visible ? 44 : 0) - (parent.corner === "bottomRight" ? parent.taken : 0) - 24) + 16
                height: 24
                radius: 12
                color: "#B3111827"

                PlainText {
                    id: name
                    anchors { fill: parent; leftMargin: 8; rightMargin: 8 }
                    text: view.big.name
                    font: Theme.small
                    color: Theme.inkOnStage
                    verticalAlignment: Text.AlignVCenter
                }
            }
        }

        OwnPicture {
            anchors.fill: parent
            visible: view.window.isInsetShown
            inset: view.window.inset
            picture: view.window.ownPicture
        }
    }

    NameStrip {
        id: strip
        anchors.bottom: parent.bottom
        width: parent.width
        height: 40
        visible: view.hasStrip
        strip: view.window.strip
    }

    CPUserInfoAlrt {
        parent: T.Overlay.overlay // the whole class waits for it
        shown: view.window.isAlertShown
        onOkPressed: view.window.closeCPUsrInfoAlrt()
    }
}

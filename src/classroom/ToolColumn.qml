import QtQuick
import QtQuick.Layouts
import Classroom.LiveClass
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// The tools beside the classroom, from the user's own microphone down to the way out.
Rectangle {
    id: column

    required property VirtualClassView component
    readonly property ControlBar bar: component.bar
    readonly property QtObject clock: component.clock
    readonly property bool mayUse: bar.userControlsEnabled && bar.connected

    color: Theme.stage

    component Tool: IconButton {
        id: tool
        onStage: true
        size: 40
        implicitHeight: Theme.touch
        containmentMask: QtObject { // a finger may also come down a little beside the column
            function contains(point: point): bool {
                return point.x >= -4 && point.x < tool.width + 4 && point.y >= 0 && point.y < tool.height
            }
        }
    }

    // Out of use for a while, it still shows what it stands for: a microphone that is off looks off.
    component SteadyTool: Tool {
        property bool isFaint: isOff
        look: SkinTable.look(skin, SkinTable.stateOf(!isOff || isFaint, down, checked))
        opacity: isFaint ? 0.4 : 1
    }

    ColumnLayout {
        anchors { fill: parent; topMargin: Theme.gapTiny; bottomMargin: Theme.gapTiny }
        spacing: 2

        SteadyTool {
            visible: column.bar.audio.shown
            enabled: column.bar.audio.enabled && column.mayUse
            checked: column.bar.audio.selected
            skin: "TogBttnAudioSkin"
            text: Texts.AVaudControls
            onClicked: column.bar.tapAudio()
        }
        SteadyTool {
            visible: column.bar.video.shown
            enabled: column.bar.video.enabled && column.mayUse
            checked: column.bar.video.selected
            skin: "TogBttnVideoSkin"
            text: Texts.AVvidControls
            onClicked: column.bar.tapVideo()
        }
        Item { // a locked hand takes taps too: they are written down
            visible: column.bar.raiseHand.shown
            implicitWidth: hand.implicitWidth
            implicitHeight: hand.implicitHeight

            SteadyTool {
                id: hand
                enabled: column.bar.raiseHand.enabled && column.mayUse
                checked: column.bar.raiseHand.selected
                skin: "RaisehandButtonSkin"
                isFaint: isOff && !checked // one that is up has a picture of its own while it can't be raised again
                text: Texts.toolRaiseHand
                onClicked: column.bar.tapRaiseHand()
            }
            MouseArea {
                anchors.fill: parent
                enabled: column.mayUse && !hand.enabled
                onClicked: column.bar.tapRaiseHand()
            }
        }
        Tool {
            skin: "TogBttnAttendeeListSkin"
            text: Texts.LMTTAttList
            checked: column.bar.attendeesShown
            badge: column.bar.raisedHands
            onClicked: column.bar.tapAttendees()
        }
        SteadyTool {
            id: time
            enabled: column.bar.timeEnabled
            checked: column.bar.smallTimerShown
            topInset: 9
            bottomInset: 9 // the time stands close below it
            skin: "SessionTimeSkin"
            text: Texts.toolTime
            onClicked: column.bar.tapSessionTime()
        }
        PlainText { // the days to wait, or hours and minutes; the small window says the rest
            text: (column.clock?.strSessionTime ?? "").replace(/( \/ .*|:\d\d)$/, "")
            font { family: Theme.family; pixelSize: 12; weight: Font.Medium }
            color: column.clock?.ending ? Theme.dangerOnStage : Theme.inkOnStageSoft
            Layout.alignment: Qt.AlignHCenter
            Layout.topMargin: -10
        }
        Tool {
            visible: column.component.presenter
            enabled: column.mayUse
            icon.name: "library_books"
            text: Texts.libraryTitle
            onClicked: column.component.library.showContentLib_clickHandler()
        }
        // These come and go below the others, which keep their places under the finger.
        Tool {
            visible: column.bar.mediaPlayer.shown
            skin: "MPButtonSkin"
            text: Texts.mediaTitle
            onClicked: column.bar.tapMediaPlayer()
        }
        Tool {
            visible: column.bar.messages.shown
            enabled: column.bar.messages.enabled
            checked: column.bar.messages.selected
            icon.name: "chat_bubble"
            text: Texts.chatTitle
            badge: column.bar.messageCount
            onClicked: column.bar.tapMessages()
        }
        Tool {
            visible: column.bar.boardActivity.shown
            enabled: column.bar.boardActivity.enabled
            icon.name: "gesture"
            text: Texts.toolBoardActivity
            badge: "!"
            onClicked: column.bar.tapBoardActivity()
        }
        Item { // hold it to open the diagnostics
            Layout.fillHeight: true
            Layout.fillWidth: true

            MouseArea {
                width: parent.width
                height: Math.min(parent.height, Theme.touch)
                anchors.bottom: parent.bottom
                onPressed: column.component.quality.pressTracer()
                onReleased: column.component.quality.releaseTracer()
                onCanceled: column.component.quality.releaseTracer()
            }
        }
        Tool {
            text: Texts.stInfo
            onClicked: column.component.quality.tapIcon()

            Picture {
                anchors.centerIn: parent
                width: 28
                height: 24
                name: ["btnNoGreen", "btnOneGreen", "btnTwoGreen", "btnThreeGreen", "btnFourGreen"][column.component.quality.bars]
            }
        }
        Tool {
            skin: "viewSessnEndBtn"
            text: Texts.DVExitClass
            onClicked: column.component.btnEndSession_clickHandler()
        }
    }

    Rectangle {
        visible: column.bar.smallTimerShown || (column.clock?.ending ?? false) // the last seconds blink
        anchors { right: parent.left; rightMargin: 8 }
        y: time.y + (time.height - height) / 2
        width: clockText.width + 2 * Theme.gap
        height: Theme.touch
        radius: Theme.radius
        color: Theme.stageDeep
        border { width: 1; color: Theme.stageLine }

        SessionClock {
            id: clockText
            anchors.centerIn: parent
            text: parent.visible ? column.clock?.strSessionTime ?? "" : "" // a hidden one would still be painted
            ending: column.clock?.ending ?? false
            dimmed: column.clock?.dimmed ?? false
        }
    }
}

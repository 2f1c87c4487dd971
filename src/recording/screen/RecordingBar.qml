import QtQuick
import QtQuick.Layouts
import Classroom.Recording
import Classroom.Recording.Windows
import Classroom.Shell
import Classroom.Skins

Rectangle {
    id: bar

    required property Recording recording
    property PlaybackWindows windows // once the recording is loaded

    component Control: IconButton {
        onStage: true
        enabled: bar.recording.usable
    }

    implicitHeight: Theme.bar
    color: Theme.stageRaised

    Binding { // where the window of the speakers goes
        when: bar.windows !== null
        target: bar.windows
        property: "videoButton"
        value: row.x + video.x
    }
    RowLayout {
        id: row
        anchors { fill: parent; leftMargin: Theme.gapSmall; rightMargin: Theme.gapSmall }
        spacing: Theme.gapTiny

        Control {
            text: checked ? Texts.mediaPause : Texts.mediaPlay
            skin: "PlayPauseButtonSkin"
            checked: bar.recording.playing
            onClicked: bar.recording.playPauseClickHandler()
        }
        TimeLine {
            recording: bar.recording
            enabled: bar.recording.usable
            Layout.fillWidth: true
        }
        PlainText {
            text: bar.recording.strWatch
            font: Theme.label
            color: Theme.inkOnStage
            Layout.leftMargin: Theme.gapSmall
            Layout.rightMargin: Theme.gapSmall
        }
        Control {
            text: checked ? Texts.mediaUnmute : Texts.mediaMute
            skin: "MuteUnmuteButtonSkin"
            checked: bar.recording.muted
            onClicked: bar.recording.btnMuteUnmute_clickHandler()
        }
        Control {
            text: checked ? Texts.recShowChat : Texts.recHideChat
            skin: "ChatButtonSkin"
            checked: bar.windows?.btnChat ?? false
            onClicked: bar.windows.btnchat_clickHandler()
        }
        Control {
            id: video
            text: checked ? Texts.recShowVideo : Texts.recHideVideo
            skin: "VideoButtonSkin"
            visible: bar.recording.hasVideo
            checked: bar.windows?.btnVideo ?? false
            onClicked: bar.windows.btnVideo_clickHandler()
        }
    }
}

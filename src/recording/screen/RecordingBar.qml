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

    implicitHeight: Theme.bar
    color: Theme.stageRaised

    RowLayout {
        anchors { fill: parent; leftMargin: Theme.gapSmall; rightMargin: Theme.gapSmall }
        spacing: Theme.gapTiny

        IconButton {
            text: checked ? Texts.mediaPause : Texts.mediaPlay
            skin: "PlayPauseButtonSkin"
            onStage: true
            checked: bar.recording.playing
            onClicked: bar.recording.playPauseClickHandler()
        }
        TimeLine {
            recording: bar.recording
            Layout.fillWidth: true
        }
        PlainText {
            text: bar.recording.strWatch
            font: Theme.label
            color: Theme.inkOnStage
            Layout.leftMargin: Theme.gapSmall
            Layout.rightMargin: Theme.gapSmall
        }
        IconButton {
            text: checked ? Texts.mediaUnmute : Texts.mediaMute
            skin: "MuteUnmuteButtonSkin"
            onStage: true
            checked: bar.recording.muted
            onClicked: bar.recording.btnMuteUnmute_clickHandler()
        }
        IconButton {
            text: checked ? Texts.recShowChat : Texts.recHideChat
            skin: "ChatButtonSkin"
            onStage: true
            checked: bar.windows?.btnChat ?? false
            onClicked: bar.windows.btnchat_clickHandler()
        }
        IconButton {
            text: checked ? Texts.recShowVideo : Texts.recHideVideo
            skin: "VideoButtonSkin"
            onStage: true
            visible: bar.recording.hasVideo
            checked: bar.windows?.btnVideo ?? false
            onClicked: bar.windows.btnVideo_clickHandler()
        }
    }
}

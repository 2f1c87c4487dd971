import QtQuick
import QtQuick.Layouts
import Classroom.MediaDisplay
import Classroom.Shell
import Classroom.Skins

// Plays, pauses and seeks, for those who may; how loud it is here, everybody decides for himself.
PlayerBar {
    id: bar

    required property DisplayComp player
    readonly property PlaybackControls controls: player.controls

    // The film may have begun before there was a bar.
    Component.onCompleted: {
        SkinTable.speakerSlider.measured();
        SkinTable.volumeSlider.measured();
        controls.fillSliders();
    }

    component Time: PlainText {
        font: Theme.label
        color: Theme.inkOnStage
        horizontalAlignment: Text.AlignHCenter
        Layout.preferredWidth: 68
    }

    RowLayout {
        anchors.fill: parent
        spacing: Theme.gapTiny

        IconButton {
            onStage: true
            enabled: bar.controls.enabled
            icon.name: bar.controls.paused ? MediaIcons.mcPlay : MediaIcons.mcPause
            text: bar.controls.paused ? Texts.mediaPlay : Texts.mediaPause
            onClicked: bar.player.changePlayPause(!bar.controls.paused)
        }
        Time { text: place.pressed ? bar.player.timeAt(100 * place.position) : bar.controls.currentTime }
        PlayerSlider {
            id: place
            property real before
            skin: SkinTable.speakerSlider
            onStage: true
            enabled: bar.controls.enabled
            to: 100
            stepSize: 1
            snapMode: PlayerSlider.SnapAlways
            live: false
            value: bar.controls.place
            Accessible.name: Texts.mediaPlace
            Layout.fillWidth: true
            onPressedChanged: {
                if (pressed) {
                    before = value;
                    bar.player.pressSlider();
                } else {
                    if (value !== before)
                        bar.player.seekTo(value);
                    bar.player.releaseSlider();
                }
            }
        }
        Time {
            visible: bar.width > 360 // in a narrow panel the slider needs the room
            text: bar.controls.totalTime
        }
        IconButton {
            onStage: true
            icon.name: bar.controls.muted ? MediaIcons.mcVolumeMuted : MediaIcons.mcVolume
            text: bar.controls.muted ? Texts.mediaUnmute : Texts.mediaMute
            onClicked: bar.player.changeMute(!bar.controls.muted)
        }
        PlayerSlider {
            visible: bar.controls.showsVolume && bar.width > 560
            skin: SkinTable.volumeSlider
            onStage: true
            to: 10
            value: bar.controls.volume
            Accessible.name: Texts.mediaVolume
            Layout.preferredWidth: 112
            Layout.rightMargin: Theme.gapSmall
            onMoved: bar.player.updatePlayerVolume(value)
        }
    }
}

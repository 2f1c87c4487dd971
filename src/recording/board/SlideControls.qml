import QtQuick
import Classroom.Shell
import Classroom.Skins

// The way through slides of the older form, for people who want to look at another one than the class did.
Rectangle {
    id: bar

    required property var slides

    visible: slides.place !== "" // there are some
    width: row.width + 2 * Theme.gapTiny
    height: 44
    radius: height / 2
    color: Theme.stageRaised

    Row {
        id: row
        x: Theme.gapTiny

        IconButton {
            size: 44
            icon.name: Theme.rightToLeft ? "chevron_right" : "chevron_left"
            text: Texts.prevtext
            isStep: true
            onStage: true
            enabled: bar.slides.canGoBack
            onClicked: bar.slides.PreviousClickHandle()
        }
        PlainText {
            width: Math.max(56, implicitWidth)
            height: 44
            text: bar.slides.place
            font: Theme.label
            color: Theme.inkOnStage
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        IconButton {
            size: 44
            icon.name: Theme.rightToLeft ? "chevron_left" : "chevron_right"
            text: Texts.nexttext
            isStep: true
            onStage: true
            enabled: bar.slides.canGoOn
            onClicked: bar.slides.NextClickHandle()
        }
        IconButton {
            size: 44
            visible: bar.slides.hasSound
            skin: "MuteUnmuteButtonSkin"
            text: checked ? Texts.mediaUnmute : Texts.mediaMute
            onStage: true
            checked: bar.slides.isMuted
            onClicked: bar.slides.SoundOnOff()
        }
    }
}

import QtQuick
import QtQuick.Layouts
import Classroom.MediaDisplay
import Classroom.Shell
import Classroom.Skins

// The name of the film and what can be done with the window. It moves with the finger on this bar.
PlayerBar {
    id: bar

    required property DisplayComp player
    signal dragged(real x, real y)

    atTop: true

    MouseArea {
        id: grip
        anchors.fill: parent
        preventStealing: true
        function follow(mouse) {
            const at = mapToItem(null, mouse.x, mouse.y);
            bar.dragged(at.x, at.y);
        }
        onPressed: mouse => { bar.player.startDrag(); follow(mouse) }
        onPositionChanged: mouse => follow(mouse)
        onReleased: bar.player.stopDrag()
        onCanceled: bar.player.stopDrag()
    }

    RowLayout {
        anchors.fill: parent
        spacing: 0

        PlainText {
            text: bar.player.screen.title
            font: Theme.heading
            color: Theme.inkOnStage
            Layout.fillWidth: true
            Layout.leftMargin: Theme.gapSmall
            Layout.rightMargin: Theme.gapSmall
        }
        IconButton {
            visible: bar.player.hasWindowButtons && bar.player.isPresenter
            onStage: true
            icon.name: MediaIcons.mcMediaLibrary
            text: Texts.mediaLibrary
            onClicked: bar.player.openLibrary()
        }
        IconButton {
            visible: bar.player.hasWindowButtons && bar.player.mayWrite
            onStage: true
            skin: "MaxRestoreBttnSkin"
            checked: bar.player.cbMxMn
            text: bar.player.cbMxMn ? Texts.restore : Texts.maximize
            onClicked: bar.player.toggleMaximized()
        }
        QuietButton {
            visible: bar.player.hasWindowButtons
            text: Texts.mediaDone
            ink: Theme.inkOnStage
            pressedPaper: Theme.stageLine
            onClicked: bar.player.done()
        }
    }
}

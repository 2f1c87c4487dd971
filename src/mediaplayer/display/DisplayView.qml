import QtQuick
import Classroom.Media as Media
import Classroom.MediaDisplay
import Classroom.Shell
import Classroom.Skins

// The player of films and sounds: the picture, and bars over it that a tap shows and hides.
Rectangle {
    id: view

    required property DisplayComp player
    readonly property MediaScreen screen: player.screen
    signal dragged(real x, real y) // the finger that moves the window, in the scene

    color: "#0B0F19"
    clip: true
    Binding { target: view.screen; property: "area"; value: Qt.size(view.width, view.height) }

    Item {
        anchors.fill: parent
        enabled: !view.player.isLibraryOpen

        MouseArea {
            anchors.fill: parent
            onClicked: view.screen.toggleBars()
        }
        Media.PictureView {
            anchors.fill: parent
            picture: view.screen.picture
        }

        ScreenNotice {
            anchors.centerIn: parent
            visible: view.screen.isSound
            icon: MediaIcons.mcBigAudioIconMP
            text: view.screen.title
        }
        ScreenNotice {
            anchors.centerIn: parent
            visible: !view.player.hasFilm && view.screen.error === ""
            icon: MediaIcons.mcBigVideoIconMP
            text: Texts.emptyMedia
            actionText: view.player.isPresenter && view.player.hasWindowButtons ? Texts.mediaChoose : ""
            onActed: view.player.openLibrary()
        }
        ScreenNotice {
            anchors.centerIn: parent
            visible: view.screen.error !== ""
            icon: "error_outline"
            text: view.screen.error
            actionText: view.screen.canTryAgain ? Texts.tryLabel : ""
            onActed: view.player.tryAgain()
        }
        Spinner {
            anchors.centerIn: parent
            size: 56
            color: Theme.inkOnStage
            visible: view.screen.isBusy
            running: visible
        }

        TitleBar {
            width: parent.width
            player: view.player
            shown: view.screen.showsTopBar
            onDragged: (x, y) => view.dragged(x, y)
        }
        ControlBar {
            width: parent.width
            anchors.bottom: parent.bottom
            player: view.player
            shown: view.screen.showsBottomBar && view.player.hasFilm
        }
    }

    LibraryPicker {
        anchors.fill: parent
        library: view.player.library
        visible: view.player.isLibraryOpen
    }
    Alert {
        shown: view.player.question !== ""
        message: view.player.question
        hasBothButtons: view.player.hasTwoAnswers
        onClosed: commit => view.player.onAlertClose(commit)
    }
}

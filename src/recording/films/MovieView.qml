import QtQuick
import Classroom.Media as Media
import Classroom.Recording.Films
import Classroom.Shell
import Classroom.Skins

// A film as the class saw it, with the pointer of whoever showed it.
Rectangle {
    id: view

    required property MoviePlayer player
    readonly property VideoPlayer film: player.film

    color: Theme.stage
    clip: true
    Accessible.role: Accessible.Graphic
    Accessible.name: Texts.recFilm

    Media.PictureView {
        id: picture
        anchors.fill: parent
        picture: view.film ? view.film.picture : null
    }
    Rectangle {
        readonly property size whole: view.film ? view.film.picture.size : Qt.size(0, 0)
        width: 8
        height: 8
        radius: 4
        color: "#ff0000"
        visible: view.film !== null && view.film.hasPointer && whole.width > 0
        x: visible ? picture.contentRect.x + view.film.pointer.x * picture.contentRect.width / whole.width - 4 : 0
        y: visible ? picture.contentRect.y + view.film.pointer.y * picture.contentRect.height / whole.height - 4 : 0
    }
    PlainText {
        anchors.centerIn: parent
        width: Math.min(implicitWidth, parent.width - 2 * Theme.gap)
        visible: text !== ""
        horizontalAlignment: Text.AlignHCenter
        wrapMode: Text.Wrap
        color: Theme.inkOnStage
        font: Theme.label
        text: view.film && view.film.lacksRoom ? Texts.recFilmNoRoom
            : view.player.isForeign || (view.film && view.film.hasFailed) ? Texts.recFilmBroken
            : view.film && view.film.isLoading ? Texts.recLoading : ""
    }
}

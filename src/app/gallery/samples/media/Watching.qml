import QtQuick
import Classroom.MediaDisplay
import Classroom.Samples

DisplayView {
    SampleFilm { id: film }
    player: film.player
    Component.onCompleted: { film.be("a", false); film.play(0, 12) }
}

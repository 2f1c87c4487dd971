import QtQuick
import Classroom.MediaDisplay
import Classroom.Samples

DisplayView {
    SampleFilm { id: film }
    player: film.player
    Component.onCompleted: { film.play(7, 0) }
}

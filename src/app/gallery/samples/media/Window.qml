import QtQuick
import Classroom.MediaDisplay
import Classroom.Samples
import Classroom.Skins

// As large as it stands over the whiteboard, and as small as in a past class.
Rectangle {
    color: Theme.window

    SampleFilm { id: film }
    DisplayView {
        x: 4
        y: 56
        width: 774
        height: 560
        player: film.player
    }
    Component.onCompleted: { film.play(1, 31); film.pause() }
}

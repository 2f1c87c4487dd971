import QtQuick
import Classroom.RecordedBoard
import Classroom.Samples

// The whiteboard of a past class, as large as its player shows it.
Item {
    id: sample

    property var prepare: past => past.openLesson(100)

    SamplePastBoard {
        id: past
        Component.onCompleted: sample.prepare(past)
    }
    Loader {
        width: sample.width - 280
        height: sample.height - 90
        active: past.board !== null
        sourceComponent: RecordedBoardView { board: past.board }
    }
}

import QtQuick
import Classroom.LiveClass
import Classroom.Samples
import Classroom.Skins
import Classroom.Whiteboard

Item {
    id: sample

    property var prepare: board => board.lesson()

    onWidthChanged: board.resize(width, height)
    onHeightChanged: board.resize(width, height)
    SampleWhiteboard {
        id: board
        Component.onCompleted: sample.prepare(board)
    }
    WindowFrame {
        box: board.frame
        WhiteboardView {
            anchors.fill: parent
            window: board.window
        }
    }
    DrawingToolbar {
        y: board.frame.topBarHeight
        window: board.window
    }
}

import QtQuick
import Classroom.Frame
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
        titleBar: Component {
            WhiteboardTitleBar { window: board.window }
        }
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

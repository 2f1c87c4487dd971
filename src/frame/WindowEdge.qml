import QtQuick
import Classroom.Frame

// An edge of a window to take it by. Fingers find it from outside, where nothing else is to press.
MouseArea {
    id: area

    required property Item frame
    required property WindowBox windowBox
    required property int edge
    property bool allowed: true
    property string cursorName

    visible: allowed
    preventStealing: true
    onPressed: windowBox.pressEdge(edge)
    onPositionChanged: mouse => {
        const at = mapToItem(frame, mouse.x, mouse.y);
        windowBox.dragEdge(at.x, at.y);
    }
    onReleased: windowBox.releaseEdge()
    onCanceled: windowBox.cancelEdge()

    WindowBoxCursors {
        anchors.fill: parent
        cursorName: area.cursorName
    }
}

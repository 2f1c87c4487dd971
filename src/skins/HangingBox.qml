import QtQuick
import QtQuick.Templates as T
import QtQuick.Window
import Classroom.Skins

// A list or small window that hangs open above everything. A press beside it closes it, and does there what it always
// does, but a mere tap leaves no mark on the board. Escape, Back and the turned screen close it, too. Bind `visible` to
// what is open, and answer `closed`.
T.Popup {
    id: box

    readonly property Item everything: T.Overlay.overlay
    readonly property size room: Qt.size(everything?.width ?? 0, everything?.height ?? 0)
    property bool hasRoom: false
    property Item keyboardWas
    property int closedBy: -1 // the tap

    focus: true
    margins: Theme.gapTiny
    closePolicy: T.Popup.CloseOnPressOutside
    onRoomChanged: {
        if (hasRoom)
            close();
        hasRoom = room.width > 0;
    }
    onAboutToShow: {
        keyboardWas = everything.Window.activeFocusItem;
        Hanging.box = box;
    }
    onOpened: if (closedBy === Taps.count()) Qt.callLater(close) // by the button that had opened it, and would do so again
    onClosed: {
        closedBy = Taps.count();
        if (Taps.isDown)
            Hanging.tellPress();
        if (Hanging.box === box)
            Hanging.box = null;
        if (everything.Window.activeFocusItem === everything.Window.contentItem) // Qt leaves it with nobody
            keyboardWas?.forceActiveFocus();
        keyboardWas = null;
    }

    Shortcut { // also while somebody else has the keyboard
        sequences: ["Escape", "Back"]
        enabled: box.visible
        onActivated: box.close()
    }
}

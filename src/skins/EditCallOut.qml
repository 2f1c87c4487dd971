import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// What a tablet offers where a text field is held: to cut, copy and paste. Stands in its field, and leaves it the
// keyboard.
CallOutBox {
    id: callOut

    required property Item entry
    property bool mayCopy: true // unlike a password
    readonly property bool canCopy: mayCopy && entry.selectedText !== ""
    property rect line // above which it stands, or below
    readonly property bool isNeeded: !["android", "ios"].includes(Qt.platform.os) // there Qt shows the system's own

    // A word is what a tablet selects under the finger. A link is one, too, and so can be replaced as a whole.
    function selectAt(place: int) {
        const before = entry.text.slice(0, place).match(/\S*$/)[0].length;
        const behind = entry.text.slice(place).match(/^\S*/)[0].length;
        if (behind > 0)
            entry.select(place - before, place + behind);
        else
            entry.cursorPosition = place;
    }
    function hold(x: real, y: real) {
        const place = entry.positionAt(x, y);
        entry.forceActiveFocus(Qt.MouseFocusReason);
        if (place < entry.selectionStart || place > entry.selectionEnd || !canCopy)
            selectAt(place);
        openAt(x, place);
    }
    function openAt(x: real, place: int) {
        const at = entry.positionToRectangle(place);
        line = Qt.rect(x, at.y, 0, at.height);
        if (canCopy || entry.canPaste)
            open();
    }

    parent: entry
    x: line.x - width / 2
    y: edge === Qt.TopEdge ? line.bottom + look.arrowHeight : line.top - height - look.arrowHeight
    edge: entry.mapToItem(null, 0, line.top).y < Theme.touch + 2 * look.arrowHeight ? Qt.TopEdge : Qt.BottomEdge
    focus: false
    padding: 0
    skin: "ColorPalleteStyle" // with a shadow: it lies on words

    Connections {
        target: callOut.entry
        enabled: callOut.isNeeded
        function onPressAndHold(event) { if (!Taps.isPalmDown()) callOut.hold(event.x, event.y) }
        function onTextChanged() { callOut.close() }
    }
    TapHandler { // Qt selects a word only for a mouse
        parent: callOut.entry
        enabled: callOut.isNeeded
        acceptedDevices: PointerDevice.TouchScreen
        onDoubleTapped: point => callOut.hold(point.position.x, point.position.y)
    }

    component Choice: T.AbstractButton {
        id: choice
        signal chosen
        implicitWidth: words.implicitWidth + 2 * Theme.gap
        implicitHeight: Theme.touch
        focusPolicy: Qt.NoFocus
        onClicked: {
            chosen();
            callOut.close();
        }

        contentItem: PlainText {
            id: words
            Accessible.ignored: true
            text: choice.text
            font: Theme.label
            color: Theme.accent
            horizontalAlignment: Text.AlignHCenter
            verticalAlignment: Text.AlignVCenter
        }
        background: Rectangle {
            radius: Theme.radius
            color: choice.down ? Theme.accentSoft : "transparent"
        }
    }
    contentItem: Row {
        Choice {
            text: Theme.cutText
            visible: callOut.canCopy && !callOut.entry.readOnly
            onChosen: callOut.entry.cut()
        }
        Choice {
            text: Theme.copyText
            visible: callOut.canCopy
            onChosen: callOut.entry.copy()
        }
        Choice {
            text: Theme.pasteText
            visible: callOut.entry.canPaste
            onChosen: callOut.entry.paste()
        }
    }
}

import QtQuick
import QtQuick.Window
import Classroom.Skins

// Dims everything below and takes its input while something stands in front. The keyboard goes back to where
// it was.
FocusScope {
    id: scrim

    property bool shown: false
    // Switched off meanwhile, so that the keyboard can't wander there. Left to a binding of the owner, it would
    // still be off when the focus goes back.
    property FocusScope beneath
    property Item keyboardWas // where nothing is named beneath
    signal pressedBeside

    // What stands above has the keyboard, and gives it back when it goes. From there it has to find the way here.
    function waitForKeyboard() {
        for (let item = scrim; item.parent && !item.parent.enabled; item = item.parent) {
            if (item instanceof FocusScope || item instanceof Loader)
                item.focus = true;
        }
    }
    function take() {
        if (shown) {
            Hanging.close();
            enabled = true;
            if (beneath) {
                beneath.enabled = false;
                focus = true; // no more: another scrim may stand above this one
            } else {
                keyboardWas = Window.activeFocusItem;
                if (enabled)
                    forceActiveFocus();
                else
                    waitForKeyboard();
            }
        } else {
            if (beneath) {
                beneath.enabled = true;
                beneath.focus = true;
            } else if (activeFocus && keyboardWas) {
                keyboardWas.forceActiveFocus();
            }
            keyboardWas = null;
            enabled = false; // nothing is pressed twice while it fades
        }
    }
    onShownChanged: take()
    Component.onCompleted: if (shown) take()

    anchors.fill: parent
    visible: shown || opacity > 0
    opacity: shown ? 1 : 0
    Behavior on opacity { NumberAnimation { duration: Theme.quick } }
    Keys.onBackPressed: event => event.accepted = true
    // Whoever stands beneath would take keys that nobody used here. Tab only moves the focus on.
    Keys.onPressed: event => event.accepted = ![Qt.Key_Tab, Qt.Key_Backtab, Qt.Key_Back].includes(event.key)

    Rectangle {
        anchors.fill: parent
        color: Theme.scrim

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
            onPressed: scrim.pressedBeside()
            onWheel: wheel => wheel.accepted = true
        }
    }
    Settling { appeared: scrim.shown }
}

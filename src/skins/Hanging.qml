pragma Singleton
import QtQuick
import QtQuick.Templates as T

// The box that hangs open. Whatever is to stand in front of everything closes it first, for it would lie above.
QtObject {
    property T.Popup box
    property bool hasClosed: false // by the press of which the views beneath it hear now

    function close() { box?.close() }
    function tellPress() {
        hasClosed = true
        Qt.callLater(() => hasClosed = false)
    }
}

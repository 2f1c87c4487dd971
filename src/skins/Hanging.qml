pragma Singleton
import QtQuick
import QtQuick.Templates as T

// The box that hangs open. Whatever is to stand in front of everything closes it first, for it would lie above.
QtObject {
    property T.Popup box

    function close() { box?.close() }
}

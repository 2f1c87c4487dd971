import QtQuick
import Classroom.MediaWindow

// The shared player in its frame, from the first film on.
Item {
    id: view

    required property MediaLayer window

    Loader {
        id: holder
        anchors.fill: parent

        function renew() {
            if (view.window.player)
                setSource("qrc:/Classroom/MediaDisplay/DisplayView.qml", {player: view.window.player});
            else
                source = "";
        }
        Component.onCompleted: renew()
    }
    Connections {
        target: view.window
        function onPlayerChanged() { holder.renew() }
    }
    Connections {
        target: holder.item
        function onDragged(x, y) {
            const at = view.mapFromItem(null, x, y);
            view.window.drag(at.x, at.y);
        }
    }
}

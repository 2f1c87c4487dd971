import QtQuick
import QtQuick.Templates as T
import Classroom.Media as Media
import Classroom.Recording.Voices
import Classroom.Shell
import Classroom.Skins

// Somebody's camera and his name.
T.Button {
    id: button

    property StreamTile tile

    x: tile?.place.x ?? 0
    y: tile?.place.y ?? 0
    width: tile?.place.width ?? 0
    height: tile?.place.height ?? 0
    text: tile?.userName ?? ""
    focusPolicy: Qt.TabFocus
    Accessible.name: text || Texts.recVideo // older recordings don't say who it is

    contentItem: Item {
        PlainText {
            readonly property rect seen: view.contentRect
            x: seen.x + 12
            y: seen.y + seen.height - height - 8
            width: Math.min(implicitWidth, seen.width - 24)
            text: button.text
            font: Theme.small
            color: Theme.inkOnStage
            elide: Text.ElideRight
            visible: text !== "" && seen.width >= 100 // a smaller one would be hidden by his name

            Rectangle {
                z: -1
                anchors { fill: parent; margins: -3; leftMargin: -7; rightMargin: -7 }
                radius: height / 2
                color: Theme.veil
            }
        }
    }
    background: Media.PictureView {
        id: view
        picture: button.tile?.picture ?? null
    }
}

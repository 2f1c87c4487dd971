import QtQuick
import Classroom.Media as Media
import Classroom.Recording.Voices

// The cameras of a past class. A tap makes one of them large.
Rectangle {
    id: view

    required property RecAVContainer container

    color: "black"
    onWidthChanged: container.userResizeContainer(width, height)
    onHeightChanged: container.userResizeContainer(width, height)

    Repeater {
        model: view.container.cameras

        Media.PictureView {
            required property StreamTile modelData
            x: modelData?.place.x ?? 0
            y: modelData?.place.y ?? 0
            width: modelData?.place.width ?? 0
            height: modelData?.place.height ?? 0
            picture: modelData?.picture ?? null
            Accessible.role: Accessible.Graphic
            Accessible.name: modelData?.userName ?? ""
        }
    }
}

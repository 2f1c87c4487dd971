import QtQuick
import Classroom.Frame
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// A window of the class in its frame.
WindowFrame {
    id: frame

    required property ClassroomPanel modelData
    readonly property bool writes: content.item?.writes ?? false // into a field of the window

    component Content: Loader {
        property url view
        onViewChanged: if (view.toString() !== "") setSource(view, {window: frame.modelData.window})
    }

    box: modelData
    maximizeText: Texts.maximize
    restoreText: Texts.restore
    titleBar: modelData.titleView.toString() !== "" ? title : null

    data: Rectangle { // below a window that has the classroom for itself, no other shows or takes a tap
        z: -1
        x: -frame.x
        y: -frame.y
        width: frame.parent?.width ?? 0
        height: frame.parent?.height ?? 0
        visible: frame.modelData.docked && frame.box.maximized
        color: Theme.stage

        MouseArea {
            anchors.fill: parent
            hoverEnabled: true
        }
    }
    Component {
        id: title
        Content { view: frame.modelData.titleView }
    }
    Content {
        id: content
        anchors.fill: parent
        view: frame.modelData.view
    }
}

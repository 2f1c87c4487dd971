import QtQuick
import QtQuick.Templates as T
import Classroom.Live
import Classroom.Media as Media
import Classroom.Shell
import Classroom.Skins

// What one sends oneself, small in a corner. A finger moves it to another one; its switch folds it away.
Item {
    id: view

    required property OwnInset inset
    property Media.Picture picture

    Rectangle {
        id: frame
        x: view.inset.rectangle.x
        y: view.inset.rectangle.y
        width: view.inset.rectangle.width
        height: view.inset.rectangle.height
        visible: !view.inset.isFolded
        color: "#11151F"
        border { width: 1; color: Theme.inkOnStageSoft }

        Media.PictureView {
            anchors { fill: parent; margins: 1 }
            picture: view.picture
            fillMode: Media.PictureView.Crop
            mirrored: true
        }
        PlainText {
            anchors { left: parent.left; bottom: parent.bottom; leftMargin: 5; bottomMargin: 1 }
            text: Texts.alYou
            font { family: Theme.family; pixelSize: 12; weight: Font.Medium }
            color: Theme.inkOnStage
            style: Text.Outline
            styleColor: "#11151F"
        }
        MouseArea {
            property point grip
            anchors.fill: parent
            preventStealing: true
            onPressed: mouse => grip = Qt.point(mouse.x, mouse.y)
            onPositionChanged: mouse => {
                const at = mapToItem(view, mouse.x, mouse.y)
                view.inset.drag(at.x - grip.x, at.y - grip.y)
            }
            onReleased: view.inset.drop()
            onCanceled: view.inset.drop()
        }
    }

    T.Button {
        id: toggle
        x: view.inset.togglePlace.x
        y: view.inset.togglePlace.y
        width: 25
        height: 25
        text: view.inset.isFolded ? Texts.showMyselfLabel : Texts.hideMyselfLabel
        onClicked: view.inset.showHide()
        containmentMask: Item { x: -10; y: -10; width: 45; height: 45 } // room for a finger
        background: Rectangle {
            anchors { fill: parent; margins: 2 }
            radius: width / 2
            color: toggle.down ? Theme.stageLine : "#B3111827"
        }
        contentItem: Item {
            Icon {
                anchors.centerIn: parent
                name: view.inset.isFolded ? "person" : "close"
                size: 15
                color: Theme.inkOnStage
            }
        }
    }
}

import QtQuick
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
        color: Theme.stageDeep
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
            styleColor: Theme.stageDeep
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

    IconButton {
        x: view.inset.togglePlace.x
        y: view.inset.togglePlace.y
        size: 25
        skin: "ShowHideButtonSkin"
        checked: view.inset.isFolded
        text: view.inset.isFolded ? Texts.showMyselfLabel : Texts.hideMyselfLabel
        containmentMask: Item { x: -10; y: -10; width: 45; height: 45 } // room for a finger
        background: null // it stands on a picture
        onClicked: view.inset.showHide()
    }
}

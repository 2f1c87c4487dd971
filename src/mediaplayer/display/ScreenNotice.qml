import QtQuick
import Classroom.Skins

// What stands where there is no picture.
Column {
    id: notice

    property alias icon: picture.name
    property alias text: words.text
    property alias actionText: action.text
    signal acted

    width: Math.min(parent.width - 2 * Theme.gapLarge, 420)
    spacing: Theme.gap

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 96
        height: 96
        radius: 48
        color: Theme.stageRaised

        Icon {
            id: picture
            anchors.centerIn: parent
            size: 48
            color: Theme.inkOnStage
        }
    }
    PlainText {
        id: words
        width: parent.width
        visible: text !== ""
        wrapMode: Text.Wrap
        horizontalAlignment: Text.AlignHCenter
        font: Theme.heading
        color: Theme.inkOnStage
    }
    PrimaryButton {
        id: action
        anchors.horizontalCenter: parent.horizontalCenter
        visible: text !== ""
        onClicked: notice.acted()
    }
}

import QtQuick
import Classroom.Skins
import Classroom.Shell
import Classroom.Notices

// Slides in at the top edge of the program while the class has no connection.
Item {
    id: notice

    required property NotificatorManager manager
    property alias tryLabel: tryButton.text

    width: 360
    height: 60
    anchors.horizontalCenter: parent.horizontalCenter
    y: manager.shown ? 0 : -height - 16
    visible: y > -height - 16
    Behavior on y { NumberAnimation { duration: Theme.calm; easing.type: Easing.OutCubic } }

    Rectangle {
        // Its upper corners lie beyond the edge, from which it hangs.
        anchors { fill: parent; topMargin: -radius }
        radius: Theme.radius
        color: Theme.warningSoft
        border.width: 1
        border.color: "#FBD266"

        Shadow {}
    }
    Icon {
        id: sign
        anchors { left: parent.left; leftMargin: 12; verticalCenter: parent.verticalCenter }
        name: "wifi_off"
        color: Theme.warning
    }
    Column {
        anchors {
            left: sign.right
            right: notice.manager.canTry ? tryButton.left : wheel.left
            leftMargin: 10
            rightMargin: 6
            verticalCenter: parent.verticalCenter
        }
        spacing: 3

        PlainText {
            width: parent.width
            text: notice.manager.strMainMsg
            font: Theme.label
            fontSizeMode: Text.HorizontalFit
            minimumPixelSize: 12
        }
        PlainText {
            width: parent.width
            text: notice.manager.strMsg
            font: Theme.small
            color: Theme.inkSoft
            visible: !notice.manager.canTry || text !== tryButton.text // the button says it
        }
    }
    Spinner {
        id: wheel
        anchors { right: parent.right; rightMargin: 14; verticalCenter: parent.verticalCenter }
        size: 20
        color: Theme.warning
        visible: !notice.manager.canTry
    }
    PrimaryButton {
        id: tryButton
        anchors { right: parent.right; rightMargin: 6; verticalCenter: parent.verticalCenter }
        implicitWidth: implicitContentWidth + 20
        horizontalPadding: 10
        text: Texts.tryLabel
        visible: notice.manager.canTry
        focusPolicy: Qt.TabFocus // a tap leaves the keyboard to the class
        onClicked: notice.manager.pressTry()
    }
}

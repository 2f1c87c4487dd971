import QtQuick
import Classroom.Skins
import Classroom.Notices

Rectangle {
    id: box

    required property IpadAlert alert
    readonly property bool twoMessages: alert.secondMessage !== ""
    readonly property int leastWidth: buttons.width + 48

    width: alert.boxSize(Math.max(message.implicitWidth, leastWidth), 0).width
    height: alert.boxSize(0, message.implicitHeight).height
    radius: Theme.radius
    color: Theme.surface
    border.width: 2
    border.color: Theme.line
    Accessible.role: Accessible.AlertMessage
    Accessible.name: alert.message

    Shadow {}
    MouseArea { anchors.fill: parent } // a press on the box is no press beside it

    PlainText {
        id: message
        y: box.alert.closesOutside ? 18 : 30
        width: parent.width
        height: (box.twoMessages ? second.y : buttons.y) - y
        leftPadding: box.alert.closesOutside ? 14 : 28
        rightPadding: leftPadding
        bottomPadding: box.twoMessages ? 4 : 12
        text: box.alert.message
        font: box.twoMessages ? Theme.heading : Theme.body
        wrapMode: Text.Wrap
        fontSizeMode: Text.Fit
        minimumPixelSize: 12
        elide: Text.ElideRight
        horizontalAlignment: Text.AlignHCenter
    }
    PlainText {
        id: second
        y: 80
        width: parent.width * 0.9
        anchors.horizontalCenter: parent.horizontalCenter
        text: box.alert.secondMessage
        font: Theme.small
        color: Theme.inkSoft
        wrapMode: Text.Wrap
        horizontalAlignment: Text.AlignHCenter
    }
    Row {
        id: buttons
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: 20 }
        spacing: 12

        PrimaryButton {
            width: 120
            text: box.alert.firstLabel
            focus: true
            onClicked: box.alert.pressFirst()
        }
        SecondaryButton {
            width: 120
            visible: text !== ""
            ink: box.alert.closesOutside ? Theme.danger : Theme.accent
            text: box.alert.secondLabel
            enabled: box.alert.secondEnabled
            onClicked: box.alert.pressSecond()
        }
    }
}

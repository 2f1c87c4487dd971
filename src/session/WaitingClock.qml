import QtQuick
import Classroom.Shell
import Classroom.Skins

// How long an attendee still waits for the class to begin. Far from it nobody counts seconds.
Row {
    id: root

    property string days
    property string hours
    property string minutes
    property string seconds
    property bool showSeconds: true

    spacing: Theme.gap

    component Group: Column {
        required property string value
        required property string caption

        spacing: Theme.gapTiny

        Rectangle {
            width: 88
            height: 80
            radius: Theme.radius
            color: Theme.accentSoft

            PlainText {
                anchors.centerIn: parent
                text: value.replace(":", "")
                font.family: Theme.family
                font.pixelSize: 40
                font.weight: Font.Medium
                color: Theme.accent
            }
        }
        PlainText {
            anchors.horizontalCenter: parent.horizontalCenter
            text: caption
            font: Theme.small
            color: Theme.inkSoft
        }
    }

    Group { value: root.days; caption: Texts.waitDays; visible: !root.showSeconds }
    Group { value: root.hours; caption: Texts.waitHours }
    Group { value: root.minutes; caption: Texts.waitMinutes }
    Group { value: root.seconds; caption: Texts.waitSeconds; visible: root.showSeconds }
}

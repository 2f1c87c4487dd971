import QtQuick
import Classroom.Skins

// A person as the class sees him: who it is and with which device, or what matters more. Pictures go by name.
Item {
    id: picture

    property string name // of the person
    property string look // of the picture

    readonly property var conditions: ({
        raiseHandIcon: {icon: "pan_tool", paper: Theme.success},
        awayIcon: {icon: "hourglass_empty", paper: Theme.warning},
        BlockAttendee: {icon: "block", paper: Theme.inkSoft},
        AttendeeLeadBlocked: {icon: "block", paper: Theme.inkSoft},
        userIpadBlocked: {icon: "block", paper: Theme.inkSoft},
        BlockedAttendeeDesktop: {icon: "block", paper: Theme.inkSoft},
        AttendeeLeadBlockedDesktop: {icon: "block", paper: Theme.inkSoft}
    })
    readonly property var marks: ({
        presenterIpad: "tablet_mac",
        userIpad: "tablet_mac",
        presenterDesktop: "desktop_windows",
        attendeeDesktop: "desktop_windows",
        AttendeeLeadDesktop: "star",
        userLead: "star"
    })
    readonly property var condition: conditions[look] ?? null
    readonly property string mark: marks[look] ?? ""

    implicitWidth: 40
    implicitHeight: 40

    Avatar {
        name: picture.name
        visible: picture.condition === null
    }
    Rectangle {
        anchors.fill: parent
        visible: picture.condition !== null
        radius: width / 2
        color: picture.condition?.paper ?? "transparent"

        Icon {
            anchors.centerIn: parent
            name: picture.condition?.icon ?? ""
            size: 22
            color: Theme.inkOnAccent
        }
    }
    Rectangle {
        visible: picture.mark !== ""
        anchors { right: parent.right; bottom: parent.bottom; margins: -3 }
        width: 18
        height: 18
        radius: 9
        color: Theme.surface

        Icon {
            anchors.centerIn: parent
            name: picture.mark
            size: 12
            color: Theme.inkSoft
        }
    }
}

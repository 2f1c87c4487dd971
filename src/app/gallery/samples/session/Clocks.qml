import QtQuick
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

Column {
    Rectangle {
        width: 640
        height: Theme.bar
        color: Theme.stageDeep

        Row {
            anchors.centerIn: parent
            spacing: Theme.gapHuge

            SessionClock { text: "01:02:03" }
            SessionClock { text: Texts.timeWithDays.arg("2").arg("03:04:05") }
            SessionClock { text: "00:59:48"; ending: true }
            SessionClock { text: "00:59:49"; ending: true; dimmed: true }
        }
    }
    Rectangle {
        width: 640
        height: 320
        color: Theme.window

        Column {
            anchors.centerIn: parent
            spacing: Theme.gapLarge

            WaitingClock { days: "3"; hours: "04"; minutes: "05"; seconds: "06"; showSeconds: false }
            WaitingClock { days: "0"; hours: "00"; minutes: "07:"; seconds: "06" }
        }
    }
}

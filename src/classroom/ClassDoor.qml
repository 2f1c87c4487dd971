import QtQuick
import QtQuick.Layouts
import Classroom.LiveClass
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// Before the classroom: loading it, and waiting for the start.
Rectangle {
    id: door

    required property VirtualClassView component
    readonly property bool waiting: component.state === VirtualClassView.Waiting
    readonly property string news: {
        switch (component.state) {
        case VirtualClassView.Waiting: return Texts.waitForStart;
        case VirtualClassView.GivenUp: return Texts.DVClsErrorMsg;
        case VirtualClassView.Refused: return "";
        default: return component.slow ? Texts.classLoadingSlow : Texts.classLoading;
        }
    }

    color: Theme.window

    Rectangle {
        id: actionBar
        width: parent.width
        height: Theme.bar
        color: Theme.stage

        RowLayout {
            anchors { fill: parent; leftMargin: Theme.gapTiny; rightMargin: Theme.gap }
            spacing: Theme.gapTiny

            IconButton {
                skin: "BackButtonSkin"
                onStage: true
                text: Texts.backLabel
                onClicked: door.component.exitClassHandler()
            }
            PlainText {
                text: door.component.title
                font: Theme.heading
                color: Theme.inkOnStage
                Layout.fillWidth: true
            }
        }
    }

    Card {
        anchors { centerIn: parent; verticalCenterOffset: actionBar.height / 2 }
        width: Math.min(520, parent.width - 2 * Theme.gap)
        padding: Theme.gapHuge

        contentItem: ColumnLayout {
            spacing: Theme.gap

            Rectangle {
                implicitWidth: 72
                implicitHeight: 72
                radius: 36
                color: Theme.accentSoft
                Layout.alignment: Qt.AlignHCenter

                Icon {
                    anchors.centerIn: parent
                    name: door.waiting ? "schedule" : "school"
                    size: 36
                    color: Theme.accent
                }
            }
            PlainText {
                text: door.waiting ? Texts.DVParmaTitle : door.component.title
                font: Theme.title
                wrapMode: Text.Wrap
                maximumLineCount: 3
                horizontalAlignment: Text.AlignHCenter
                Layout.fillWidth: true
            }
            PlainText {
                visible: text !== ""
                text: door.news
                color: Theme.inkSoft
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
                Layout.fillWidth: true
            }
            Rectangle {
                visible: !door.waiting
                opacity: door.component.state === VirtualClassView.Loading ? 1 : 0
                implicitWidth: 230
                implicitHeight: 6
                radius: 3
                color: Theme.surfaceSunken
                Layout.alignment: Qt.AlignHCenter
                Layout.topMargin: Theme.gapSmall

                Rectangle {
                    width: parent.width * door.component.loaded
                    height: parent.height
                    radius: 3
                    color: Theme.accent
                }
            }
            WaitingClock {
                readonly property var clock: door.component.clock
                visible: door.waiting
                days: clock?.strDays ?? ""
                hours: clock?.strHours ?? ""
                minutes: clock?.strMinutes ?? ""
                seconds: clock?.strSeconds ?? ""
                showSeconds: clock?.isvGrpSvisible ?? true
                Layout.alignment: Qt.AlignHCenter
                Layout.topMargin: Theme.gapSmall
            }
            SecondaryButton {
                visible: door.waiting
                text: Texts.backLabel
                Layout.alignment: Qt.AlignHCenter
                Layout.topMargin: Theme.gapSmall
                onClicked: door.component.exitClassHandler()
            }
        }
    }
}

import QtQuick
import QtQuick.Layouts
import Classroom.Frame
import Classroom.Skins

// What stands in a window that has no content yet.
Rectangle {
    id: panel

    required property WindowBoxLoader loader
    property string loadingText
    property string failedText
    property string tryAgainText
    readonly property bool failed: loader.state === WindowBoxLoader.FailState

    width: Math.max(200, Math.min(300, parent.width - 2 * Theme.gapSmall))
    height: column.implicitHeight + 2 * Theme.gapSmall
    radius: Theme.radius
    color: "#FAFAFA"

    ColumnLayout {
        id: column
        anchors { left: parent.left; right: parent.right; margins: Theme.gapSmall; verticalCenter: parent.verticalCenter }
        spacing: Theme.gapTiny

        Spinner {
            visible: !panel.failed
            running: visible
            size: 28
            Layout.alignment: Qt.AlignHCenter
        }
        PlainText {
            text: panel.failed ? panel.failedText
                : panel.loader.state === WindowBoxLoader.LoadingState ? panel.loader.percentage + " %"
                : panel.loader.loadingMessage || panel.loadingText
            font: Theme.small
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            Layout.fillWidth: true
        }
        ProgressLine {
            visible: panel.loader.state === WindowBoxLoader.LoadingState
            value: panel.loader.percentage / 100
            Layout.fillWidth: true
        }
        PlainText {
            visible: panel.failed && text !== ""
            text: panel.loader.failureReason
            font: Theme.small
            color: Theme.inkSoft
            horizontalAlignment: Text.AlignHCenter
            wrapMode: Text.Wrap
            Layout.fillWidth: true
        }
        SecondaryButton {
            visible: panel.failed
            text: panel.tryAgainText
            Layout.alignment: Qt.AlignHCenter
            onClicked: panel.loader.tryAgain()
        }
    }
}

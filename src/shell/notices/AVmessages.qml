import QtQuick
import QtQuick.Layouts
import Classroom.Skins
import Classroom.Shell

// Asks the user to avoid an echo. The screen of a class opens it in its middle and closes it on `okPressed`.
Item {
    id: notice

    signal okPressed

    implicitWidth: 400
    implicitHeight: 300

    Card {
        anchors.fill: parent
        raised: true

        contentItem: ColumnLayout {
            spacing: 12

            Picture {
                name: "mc_AvoidHearingEcho"
                Layout.preferredWidth: 220
                Layout.preferredHeight: 88
                Layout.alignment: Qt.AlignHCenter
            }
            PlainText {
                text: Texts.echoTitle
                font: Theme.heading
                horizontalAlignment: Text.AlignHCenter
                Layout.fillWidth: true
            }
            PlainText {
                text: Texts.echoAdvice
                color: Theme.inkSoft
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
                Layout.fillWidth: true
            }
            PrimaryButton {
                text: Texts.okLabel
                Layout.preferredWidth: 120
                Layout.alignment: Qt.AlignHCenter
                onClicked: notice.okPressed()
            }
        }
    }
}

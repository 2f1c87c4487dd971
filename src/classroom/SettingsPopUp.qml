import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// More time for the class, and when to be asked again.
DialogFrame {
    id: popUp

    required property SettingsPopUpMediator mediator
    readonly property bool connected: mediator.enabled // otherwise there is only the way out

    shown: true
    title: Texts.toolTime
    boxWidth: 380
    Keys.onBackPressed: mediator.cancel()
    Keys.onEscapePressed: mediator.cancel()

    component Picker: SecondaryButton {
        id: picker
        property var entries: []
        property int currentIndex: 0
        signal picked(int index)

        enabled: entries.length > 0 && popUp.connected
        Layout.fillWidth: true
        onClicked: list.open()
        onEnabledChanged: if (!enabled) list.close()

        contentItem: RowLayout {
            PlainText {
                text: parent.parent.text
                color: parent.enabled ? Theme.ink : Theme.inkFaint
                Layout.fillWidth: true
            }
            Icon {
                name: Theme.rightToLeft ? "chevron_left" : "chevron_right"
                color: parent.enabled ? Theme.accent : Theme.inkFaint
            }
        }

        CallOutBox {
            id: list
            x: Theme.rightToLeft ? -width - 5 : picker.width + 5
            y: (picker.height - height) / 2
            edge: Theme.rightToLeft ? Qt.RightEdge : Qt.LeftEdge

            contentItem: ListView {
                implicitWidth: 200
                implicitHeight: Math.min(count, 6) * Theme.touch
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                T.ScrollBar.vertical: ScrollMark {}
                model: picker.entries
                delegate: ListRow {
                    required property int index
                    required property string modelData
                    width: ListView.view.width
                    height: Theme.touch
                    text: modelData
                    divided: false
                    highlighted: index === picker.currentIndex
                    onClicked: {
                        list.close();
                        picker.picked(index);
                    }
                }
            }
        }
    }

    PlainText {
        text: popUp.mediator.time
        font: Theme.display
        horizontalAlignment: Text.AlignHCenter
        Layout.fillWidth: true
    }
    PlainText {
        text: popUp.mediator.end
        color: Theme.inkSoft
        horizontalAlignment: Text.AlignHCenter
        Layout.fillWidth: true
    }
    PlainText { text: Texts.extendByLabel; font: Theme.label; color: Theme.inkSoft }
    Picker {
        text: popUp.mediator.extensionLabel
        entries: popUp.mediator.extensions
        currentIndex: popUp.mediator.extensionIndex
        onPicked: index => popUp.mediator.pickExtension(index)
    }
    PlainText { text: Texts.alertBeforeLabel; font: Theme.label; color: Theme.inkSoft }
    Picker {
        text: popUp.mediator.alertLabel
        entries: popUp.mediator.alerts
        currentIndex: popUp.mediator.alertIndex
        onPicked: index => popUp.mediator.pickAlert(index)
    }
    actions: [
        SecondaryButton { text: Texts.cancelLabel; onClicked: popUp.mediator.cancel() },
        PrimaryButton { text: Texts.okLabel; enabled: popUp.connected; onClicked: popUp.mediator.save() }
    ]
}

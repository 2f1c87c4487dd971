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
    property Picker open: null // whose list hangs open

    shown: true
    onConnectedChanged: open = null
    title: Texts.toolTime
    boxWidth: 380
    Keys.onBackPressed: back()
    Keys.onEscapePressed: back()

    function back() { // one step: first the open list
        if (open)
            open = null
        else
            mediator.cancel()
    }

    component Picker: SecondaryButton {
        property var entries: []
        property int currentIndex: 0
        signal picked(int index)

        enabled: entries.length > 0 && popUp.connected
        Layout.fillWidth: true
        onClicked: popUp.open = this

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
    }

    PlainText {
        text: popUp.mediator.time
        font: Theme.display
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

    Item {
        id: layer
        readonly property point tip: popUp.open ? popUp.open.mapToItem(layer, Theme.rightToLeft ? -5 : popUp.open.width + 5,
            popUp.open.height / 2) : Qt.point(0, 0)

        parent: popUp
        anchors.fill: parent
        visible: popUp.open !== null

        MouseArea {
            anchors.fill: parent
            onPressed: popUp.open = null
        }
        CallOut {
            x: layer.tip.x - (Theme.rightToLeft ? width : 0)
            y: layer.tip.y - height / 2
            edge: Theme.rightToLeft ? Qt.RightEdge : Qt.LeftEdge

            contentItem: ListView {
                implicitWidth: 200
                implicitHeight: Math.min(count, 6) * Theme.touch
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                T.ScrollBar.vertical: ScrollMark {}
                model: popUp.open?.entries ?? []
                delegate: ListRow {
                    required property int index
                    required property string modelData
                    width: ListView.view.width
                    height: Theme.touch
                    text: modelData
                    divided: false
                    highlighted: index === popUp.open?.currentIndex
                    onClicked: {
                        const picker = popUp.open;
                        popUp.open = null;
                        picker.picked(index);
                    }
                }
            }
        }
    }
}

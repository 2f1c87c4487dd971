import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// One of a list that opens below the field. Answer `activated`: it comes from the user only.
T.ComboBox {
    id: control

    implicitWidth: 220
    implicitHeight: Theme.touch
    leftPadding: mirrored ? Theme.touch : 14
    rightPadding: mirrored ? 14 : Theme.touch
    font: Theme.body
    focusPolicy: Qt.StrongFocus

    contentItem: PlainText {
        Accessible.ignored: true
        text: control.displayText
        font: control.font
        color: control.enabled ? Theme.ink : Theme.inkFaint
        verticalAlignment: Text.AlignVCenter
    }
    indicator: Icon {
        x: control.mirrored ? 12 : control.width - width - 12
        y: (control.height - height) / 2
        name: "expand_more"
        color: control.enabled ? Theme.inkSoft : Theme.inkFaint
    }
    background: Rectangle {
        radius: Theme.radius
        color: !control.enabled ? Theme.surfaceSunken : control.down ? Theme.accentSoft : Theme.surface
        border.width: control.popup.visible ? 2 : 1
        border.color: !control.enabled ? Theme.line : control.popup.visible ? Theme.accent : Theme.lineStrong

        FocusRing { control: control }
    }

    delegate: ListRow {
        required property var model
        required property int index
        width: control.popup.availableWidth
        text: model[control.textRole] ?? model.modelData
        divided: false
        highlighted: control.currentIndex === index
    }
    popup: T.Popup {
        y: control.height + 4
        width: control.width
        implicitHeight: Math.min(contentItem.implicitHeight + 8, 320)
        padding: 4
        margins: Theme.gapSmall

        contentItem: ListView {
            clip: true
            implicitHeight: contentHeight
            model: control.popup.visible ? control.delegateModel : null
            currentIndex: control.highlightedIndex
            T.ScrollBar.vertical: ScrollMark {}
        }
        background: Rectangle {
            radius: Theme.radius
            color: Theme.surface
            Shadow {}
        }
    }
}

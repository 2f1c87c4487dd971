import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Skins

// An answer to choose: the whole card takes the finger, and its text wraps.
T.RadioButton {
    id: control

    property int number
    property bool compact: false // there are many

    implicitHeight: Math.max(compact ? Theme.touch : 58, words.implicitHeight + (compact ? 18 : 28))
    font: Theme.body
    focusPolicy: Qt.StrongFocus

    contentItem: Item {
        OptionMark {
            id: mark
            x: control.mirrored ? parent.width - width - 14 : 14
            anchors.verticalCenter: parent.verticalCenter
            number: control.number
        }
        ForeignText {
            id: words
            Accessible.ignored: true
            anchors { fill: parent; leftMargin: 56; rightMargin: 56 }
            words: control.text
            font: control.font
            wrapMode: Text.Wrap
            verticalAlignment: Text.AlignVCenter
        }
    }
    indicator: LayeredFace {
        x: control.mirrored ? 14 : control.width - width - 14
        y: (control.height - height) / 2
        width: 28
        height: 28
        skin: "MultilineRadioButtonSkin"
        skinState: SkinTable.stateOf(control.enabled, control.down, control.checked)
        chromeColor: Theme.faceChrome
        cornerRadius: width / 2

        Rectangle {
            anchors.centerIn: parent
            width: 14
            height: 14
            radius: 7
            visible: control.checked
            color: Theme.accent
        }
    }
    background: Rectangle {
        radius: Theme.radius
        color: control.checked ? Theme.accentSoft : control.down ? Theme.surfaceSunken : Theme.surface
        border.width: control.checked ? 2 : 1
        border.color: control.checked ? Theme.accent : Theme.line
        Behavior on color { ColorAnimation { duration: Theme.quick } }

        FocusRing { control: control }
    }
}

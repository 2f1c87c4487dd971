import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Where a player stands: the bars are pushed into its skin, the thumb is the user's. Answer `moved`: it comes from
// the user only. `tip` is shown above the thumb while he holds it.
T.Slider {
    id: control

    property SliderSkin skin: SkinTable.recordingSlider
    property string tip
    property bool onStage: false // stands on the dark frame of a class, or over a film

    implicitWidth: 200
    implicitHeight: Theme.touch
    padding: 4
    opacity: enabled ? 1 : 0.5
    focusPolicy: Qt.StrongFocus
    Component.onCompleted: skin.measured()

    component Bar: Rectangle {
        required property real percent
        property real hidden: 0 // beneath the thumb, which is round: the bar ends in its middle
        width: hidden / 2 + percent / 100 * (parent.width - hidden)
        height: parent.height
        x: control.mirrored ? parent.width - width : 0
        radius: parent.radius
    }

    background: Rectangle {
        x: control.leftPadding
        y: (control.height - height) / 2
        width: control.availableWidth
        height: 8
        radius: 4
        color: control.onStage ? Theme.stageLine : Theme.surfaceSunken

        Bar { percent: control.skin.buffer; color: control.skin.bufferColour }
        Bar {
            percent: control.skin.progress
            hidden: control.handle.width
            color: control.skin.progressColour
        }
    }

    handle: SkinPicture {
        x: control.leftPadding + control.visualPosition * (control.availableWidth - width)
        y: (control.height - height) / 2
        look: SkinTable.look(control.skin.thumb, SkinTable.stateOf(control.enabled, control.pressed, false))

        FocusRing {
            control: control
            radius: width / 2
        }
        Tip {
            visible: control.skin.hasTip && control.pressed && control.tip !== ""
            delay: 0
            text: control.tip
        }
    }
}

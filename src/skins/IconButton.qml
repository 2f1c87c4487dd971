import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A button that is a picture: icon.name from the icon font, or what its skin shows; `text` is its name, for those
// who can't see it and for who holds it. A checked one is lit, unless its skin has another picture for that.
T.Button {
    id: control

    property string skin // or the style that stands for it
    property var look: SkinTable.look(skin, SkinTable.stateOf(!isOff, down, checked))
    property bool isOffWithAll: false // as beneath a dialog, where everything keeps its look
    readonly property bool isOff: !enabled && (!isOffWithAll || (parent?.enabled ?? true))
    readonly property bool lit: skin !== "" ? look.lit : checked
    property string badge
    property int size: Theme.touch
    readonly property int pictureSize: Math.min(Theme.iconSize, height - 2)
    property bool isStep: false // as "undo" is: each tap counts, however quickly they follow
    property bool onStage: false // stands on the dark frame of a class
    property color ink: onStage ? Theme.inkOnStage : Theme.inkSoft
    property color inkLit: onStage ? Theme.inkOnStage : Theme.accent

    implicitWidth: size
    implicitHeight: size
    focusPolicy: Qt.StrongFocus
    onEnabledChanged: isOffWithAll = !enabled && !(parent?.enabled ?? true)

    contentItem: Item {
        Icon {
            anchors.centerIn: parent
            name: control.skin === "" ? control.icon.name : ""
            size: control.pictureSize
            color: control.lit ? control.inkLit : control.ink
            opacity: control.isOff ? 0.4 : 1
        }
        Loader {
            anchors.centerIn: parent
            active: control.skin !== ""
            sourceComponent: SkinPicture {
                look: control.look
                size: control.pictureSize
                color: control.inkLit
            }
        }
    }

    background: Rectangle {
        radius: Theme.radius
        color: control.lit ? (control.onStage ? Theme.accent : Theme.accentSoft)
            : control.down ? (control.onStage ? Theme.stageLine : Theme.surfaceSunken) : "transparent"
        Behavior on color { ColorAnimation { duration: Theme.quick } }

        FocusRing {
            control: control
            gap: 0
            border.color: control.onStage ? Theme.inkOnStage : Theme.accent
        }
    }

    onPressAndHold: name.isAsked = true // instead of what the button does
    Loader {
        id: name
        property bool isAsked: false
        property bool isKnown: false // whoever has pressed the button needs its name no more
        active: control.text !== "" && (isAsked || control.hovered && !isKnown && Taps.isHovering)
        anchors.fill: parent
        sourceComponent: Item {
            Tip {
                Component.onCompleted: open() // as soon as it knows its delay
                text: control.text
                delay: name.isAsked ? 0 : 600
                timeout: name.isAsked && !control.pressed ? 1500 : -1
                onClosed: name.isAsked = false
            }
        }

        Connections {
            target: control
            function onPressed() { name.isKnown = true }
            function onHoveredChanged() { if (!control.hovered) name.isKnown = false }
        }
    }
    Badge {
        z: 1 // above the picture, which comes later
        text: control.badge
        anchors { top: parent.top; right: parent.right; margins: 3 }
    }
}

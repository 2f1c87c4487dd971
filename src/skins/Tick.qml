import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A check box.
T.CheckBox {
    id: control

    implicitWidth: Math.max(Theme.touch, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Math.max(Theme.touch, implicitContentHeight)
    font: Theme.body
    spacing: 12
    focusPolicy: Qt.StrongFocus

    indicator: LayeredFace {
        width: 26
        height: 26
        x: control.mirrored ? control.width - width - control.rightPadding : control.leftPadding
        y: (control.height - height) / 2
        skin: "ChkBoxSkin"
        skinState: SkinTable.stateOf(control.enabled, control.down, control.checked)
        chromeColor: Theme.faceChrome
        cornerRadius: Theme.radiusSmall

        Icon {
            anchors.centerIn: parent
            name: "check"
            size: 20
            visible: control.checked
            color: Theme.accent
        }
        FocusRing { control: control }
    }

    contentItem: PlainText {
        Accessible.ignored: true
        leftPadding: control.mirrored ? 0 : control.indicator.width + control.spacing
        rightPadding: control.mirrored ? control.indicator.width + control.spacing : 0
        text: control.text
        font: control.font
        wrapMode: Text.Wrap
        verticalAlignment: Text.AlignVCenter
    }
}

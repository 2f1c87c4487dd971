import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// What the buttons with a label share; views take one of PrimaryButton, SecondaryButton, QuietButton and
// DangerButton.
T.Button {
    id: control

    property color fill: Theme.accent
    property color fillPressed: Theme.accentPressed
    property color fillDisabled: Theme.surfaceSunken
    property color ink: Theme.inkOnAccent
    property color edge: "transparent"
    // The button waits for an answer: it turns a spinner and takes no press.
    property bool busy: false

    implicitWidth: Math.max(96, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Theme.touch
    horizontalPadding: 20
    font: Theme.label
    enabled: !busy
    focusPolicy: Qt.StrongFocus
    // The space bar works by itself. A key that is held down must not answer the question that it has raised.
    Keys.onReturnPressed: event => { if (!event.isAutoRepeat) clicked(); }
    Keys.onEnterPressed: event => { if (!event.isAutoRepeat) clicked(); }

    contentItem: Item {
        readonly property int picture: control.busy || control.icon.name !== "" ? 20 + row.spacing : 0
        implicitWidth: picture + words.implicitWidth
        implicitHeight: words.implicitHeight

        Row {
            id: row
            readonly property color ink: control.enabled || control.busy ? control.ink : Theme.inkFaint
            anchors.centerIn: parent
            spacing: Theme.gapSmall

            Spinner {
                visible: control.busy
                running: control.busy
                size: 20
                color: row.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            Icon {
                name: control.icon.name
                visible: name !== "" && !control.busy
                size: 20
                color: row.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            PlainText {
                Accessible.ignored: true
                id: words
                text: control.text
                visible: text !== ""
                font: control.font
                color: row.ink
                width: Math.min(implicitWidth, control.availableWidth - control.contentItem.picture)
                anchors.verticalCenter: parent.verticalCenter
            }
        }
    }

    background: Rectangle {
        radius: Theme.radius
        color: !control.enabled && !control.busy ? control.fillDisabled
            : control.down || control.checked ? control.fillPressed : control.fill
        border.width: control.edge.a > 0 ? 1 : 0
        border.color: control.enabled ? control.edge : Theme.line
        Behavior on color { ColorAnimation { duration: Theme.quick } }

        FocusRing { control: control }
    }
}

import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// What the buttons with a label share; views take one of PrimaryButton, SecondaryButton, QuietButton and
// DangerButton.
T.Button {
    id: control

    property string face // the skin that is painted beneath the label; a quiet button has none
    property color chrome: "#CCCCCC" // what colours the face; this grey leaves it alone
    property string skin // whose picture stands beside the label, or the style that stands for it
    property bool pictureLast: false // behind the label
    property color ink: Theme.accent
    property color inkPressed: ink
    property color inkShadow: "transparent" // one line below the label
    property color pressedPaper: Theme.accentSoft // of one without a face
    // The button waits for an answer: it turns a spinner and takes no press.
    property bool busy: false

    readonly property var look: SkinTable.look(skin || face, SkinTable.stateOf(!isOff, down, false))
    readonly property bool isOff: !enabled && !busy && (parent?.enabled ?? true) // not with all else, beneath a dialog
    readonly property bool waits: busy || look.busy && skin !== ""

    implicitWidth: Math.max(96, implicitContentWidth + leftPadding + rightPadding)
    implicitHeight: Theme.touch
    horizontalPadding: 20
    font: Theme.label
    opacity: isOff && !waits ? 0.5 : look.opacity
    enabled: !busy
    focusPolicy: Qt.StrongFocus
    // The space bar works by itself. A key that is held down must not answer the question that it has raised.
    Keys.onReturnPressed: event => { if (!event.isAutoRepeat) clicked(); }
    Keys.onEnterPressed: event => { if (!event.isAutoRepeat) clicked(); }

    contentItem: Item {
        readonly property int picture: control.waits || control.icon.name !== "" || control.look.pictures.length > 0
            ? 20 + row.spacing : 0
        implicitWidth: picture + words.implicitWidth
        implicitHeight: words.implicitHeight

        Row {
            id: row
            readonly property color ink: control.down ? control.inkPressed : control.ink
            anchors.centerIn: parent
            spacing: Theme.gapSmall
            layoutDirection: control.pictureLast ? Qt.RightToLeft : Qt.LeftToRight

            Spinner {
                visible: control.waits
                running: control.waits
                size: 20
                color: row.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            Icon {
                name: control.icon.name
                visible: name !== "" && !control.waits
                size: 20
                color: row.ink
                anchors.verticalCenter: parent.verticalCenter
            }
            Picture {
                name: control.look.pictures[0] ?? ""
                mirrored: control.look.turns && Theme.rightToLeft
                visible: name !== "" && !control.waits
                width: 20
                height: 20
                anchors.verticalCenter: parent.verticalCenter
            }
            PlainText {
                Accessible.ignored: true
                id: words
                text: control.text
                visible: text !== ""
                font: control.font
                color: row.ink
                style: control.inkShadow.a > 0 ? Text.Raised : Text.Normal
                styleColor: control.inkShadow
                width: Math.min(implicitWidth, control.availableWidth - control.contentItem.picture)
                anchors.verticalCenter: parent.verticalCenter
            }
        }
    }

    background: Rectangle {
        radius: Theme.radius
        color: control.face === "" && control.down ? control.pressedPaper : "transparent"

        LayeredFace {
            anchors { fill: parent; margins: -1 } // its shadow lies outside
            visible: control.face !== ""
            skin: control.face
            skinState: SkinTable.stateOf(!control.isOff, control.down || control.checked, false)
            chromeColor: control.chrome
            cornerRadius: Theme.radius
        }
        FocusRing { control: control }
    }
}

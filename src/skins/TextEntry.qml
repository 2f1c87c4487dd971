import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// A field with its label above and, when there is one, what is wrong with it below.
FocusScope {
    id: entry

    property string label
    property string name: label || placeholderText // for those who don't see it
    property string error
    property bool secret: false // a password: hidden until the eye is pressed
    property string revealText: "Show password"
    property int enterKey: Qt.EnterKeyDefault // what the soft keyboard writes on it
    property int roomAtEnd: secret ? Theme.touch : 14 // behind the text; more of it where a button lies there
    property alias text: field.text
    property string placeholderText
    property alias inputMethodHints: field.inputMethodHints
    property alias maximumLength: field.maximumLength
    property alias validator: field.validator
    property alias readOnly: field.readOnly
    property alias field: field

    function selectAll() { field.select(field.length, 0); } // the beginning stays in sight

    signal accepted
    signal edited // by the user, never from code

    implicitWidth: 320
    implicitHeight: column.implicitHeight

    Column {
        id: column
        width: parent.width
        spacing: 6

        PlainText {
            Accessible.ignored: true // the field has the same name
            text: entry.label
            visible: text !== ""
            width: parent.width
            font: Theme.label
            color: entry.enabled ? Theme.ink : Theme.inkFaint
        }

        T.TextField {
            id: field
            width: parent.width
            implicitHeight: Theme.touch
            focus: true
            leftPadding: mirrored ? entry.roomAtEnd : 14
            rightPadding: mirrored ? 14 : entry.roomAtEnd
            verticalAlignment: TextInput.AlignVCenter
            horizontalAlignment: TextInput.AlignLeft // else a foreign text would stand away from its label
            font: Theme.body
            color: enabled ? Theme.ink : Theme.inkFaint
            selectionColor: Theme.accent
            selectedTextColor: Theme.inkOnAccent
            // Qt keeps back the name of a password's field, and describes it by this. It is painted below.
            placeholderText: entry.placeholderText || entry.name
            placeholderTextColor: Theme.inkSoft
            selectByMouse: true
            clip: true
            echoMode: entry.secret && !eye.checked ? TextInput.Password : TextInput.Normal
            passwordCharacter: "•"
            readonly property bool mirrored: Theme.rightToLeft
            Accessible.name: entry.name
            EnterKey.type: entry.enterKey
            onAccepted: entry.accepted()
            onTextEdited: entry.edited()
            // A text that is too long shows its beginning until somebody writes on: a link is known by its host.
            onTextChanged: if (!activeFocus) cursorPosition = 0
            onActiveFocusChanged: {
                if (!activeFocus)
                    cursorPosition = 0;
                else if (focusReason !== Qt.MouseFocusReason) // a tap has chosen its own place
                    cursorPosition = length;
            }

            background: Rectangle {
                radius: Theme.radius
                color: field.enabled ? Theme.surface : Theme.surfaceSunken
                border.width: field.activeFocus || entry.error !== "" ? 2 : 1
                border.color: entry.error !== "" ? Theme.danger
                    : field.activeFocus ? Theme.accent : field.enabled ? Theme.lineStrong : Theme.line
            }

            PlainText {
                Accessible.ignored: true
                text: entry.placeholderText
                visible: field.text === "" && field.preeditText === ""
                color: field.placeholderTextColor
                font: field.font
                verticalAlignment: Text.AlignVCenter
                anchors {
                    fill: parent
                    leftMargin: field.leftPadding
                    rightMargin: field.rightPadding
                }
            }

            EditCallOut {
                entry: field
                mayCopy: field.echoMode === TextInput.Normal
            }
            IconButton {
                id: eye
                visible: entry.secret
                checkable: true
                icon.name: checked ? "visibility_off" : "visibility"
                text: entry.revealText
                focusPolicy: Qt.NoFocus
                size: Theme.touch - 4 // within the frame
                anchors { right: parent.right; rightMargin: 2; verticalCenter: parent.verticalCenter }
            }
        }

        PlainText {
            text: entry.error
            visible: text !== ""
            width: parent.width
            wrapMode: Text.Wrap
            font: Theme.small
            color: Theme.danger
        }
    }
}

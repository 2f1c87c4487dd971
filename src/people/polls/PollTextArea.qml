import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// Text that wraps, with the number of characters that still fit. The owner says what stands there.
Rectangle {
    id: area

    property string text
    property string name // for those who don't see it
    property int charLeft
    property bool missing: false // it can't stay empty
    property real tallest: 120
    signal edited(string text)

    function take() { field.forceActiveFocus() }
    onTextChanged: if (field.text !== text) {
        const place = field.cursorPosition;
        field.text = text;
        field.cursorPosition = Math.min(place, field.length);
    }

    implicitWidth: 300
    implicitHeight: Math.min(tallest, Math.max(48, field.implicitHeight + 4))
    radius: Theme.radius
    color: Theme.surface
    border.width: field.activeFocus || missing ? 2 : 1
    border.color: missing ? Theme.danger : field.activeFocus ? Theme.accent : Theme.lineStrong

    Flickable {
        anchors { fill: parent; rightMargin: 52; margins: 2 }
        clip: true
        boundsBehavior: Flickable.StopAtBounds

        T.TextArea.flickable: T.TextArea {
            id: field
            implicitHeight: contentHeight + topPadding + bottomPadding
            textFormat: TextEdit.PlainText
            wrapMode: TextEdit.Wrap
            selectByMouse: true
            padding: 12
            font: Theme.body
            color: Theme.ink
            selectionColor: Theme.accent
            selectedTextColor: Theme.inkOnAccent
            Accessible.name: area.name
            onTextChanged: if (text !== area.text) area.edited(text)

            EditCallOut { entry: field }
        }
    }
    PlainText {
        anchors { right: parent.right; rightMargin: 12; top: parent.top; topMargin: 15 }
        text: area.charLeft
        font: Theme.small
        color: area.charLeft < 20 ? Theme.danger : Theme.inkSoft
    }
}

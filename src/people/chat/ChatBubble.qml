import QtQuick
import Classroom.Shell
import Classroom.Skins

// What one person said. Nothing in it is ever read as markup.
Item {
    id: bubble

    required property string sender
    required property string words
    required property string ink // of the sender's choice, or empty
    required property bool own
    required property bool sending
    required property bool late
    required property bool refused
    readonly property real most: Math.min(width * 0.88, 600) - 2 * paper.padding

    height: paper.height
    opacity: sending ? 0.7 : 1
    Accessible.role: Accessible.StaticText
    Accessible.name: name.words + ": " + words

    ForeignText { // as wide as the paper would be with enough room
        id: unbroken
        visible: false
        words: bubble.words
        font { family: Theme.family; pixelSize: 15 }
    }
    Rectangle {
        id: paper

        readonly property int padding: 10

        anchors { left: bubble.own ? undefined : parent.left; right: bubble.own ? parent.right : undefined }
        width: column.width + 2 * padding
        height: column.height + padding + 4
        radius: Theme.radius
        color: bubble.own ? Theme.accentSoft : Theme.surfaceSunken

        Column {
            id: column
            x: paper.padding
            y: 6

            ForeignText {
                id: name
                Accessible.ignored: true // part of the bubble's own name
                anchors.left: parent.left
                width: Math.min(implicitWidth, bubble.most)
                words: bubble.own ? Texts.DVMe : bubble.sender
                maximumLineCount: 1 // a name with line breaks could pose as somebody else's words
                font { family: Theme.family; pixelSize: 12; weight: Font.Medium }
                color: bubble.own ? Theme.accent : Theme.inkSoft
            }
            Text { // each line runs in the direction of its own language
                anchors.left: parent.left
                width: Math.min(unbroken.implicitWidth, bubble.most)
                text: unbroken.text.replace(/([\n\u2028])(.+)/g, "$1\u2068$2\u2069")
                textFormat: Text.PlainText
                font: unbroken.font
                color: bubble.ink !== "" ? bubble.ink : Theme.ink
                wrapMode: Text.Wrap
            }
            PlainText { // what will become of it: nobody has to write it twice
                anchors.left: parent.left
                width: Math.min(implicitWidth, bubble.most)
                visible: bubble.late || bubble.refused
                text: bubble.refused ? Texts.chatNotSent : Texts.chatLate
                font: Theme.small
                color: bubble.refused ? Theme.danger : Theme.inkSoft
                wrapMode: Text.Wrap
            }
        }
    }
}

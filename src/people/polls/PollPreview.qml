import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The published poll as the class sees it.
Flickable {
    id: page

    required property CreatePoll author

    contentHeight: column.height + 2 * Theme.gapLarge
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    T.ScrollBar.vertical: ScrollMark {}

    Column {
        id: column
        x: Theme.gapLarge
        y: Theme.gapLarge
        width: page.width - 2 * x
        spacing: 10

        PlainText {
            text: Texts.qLabel + ": \u2068" + page.author.question + "\u2069"
            font: Theme.title
            width: parent.width
            wrapMode: Text.Wrap
        }
        Repeater {
            model: page.author.options
            AnswerOption {
                required property int index
                required property string modelData
                enabled: false
                width: parent.width
                number: index + 1
                text: modelData
            }
        }
    }
}

import QtQuick
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The question of a poll and its options; once answered, the thanks.
Item {
    id: view

    required property PollViewer form
    readonly property bool many: form.options.length > 4

    implicitWidth: 600
    implicitHeight: 2 * Theme.gapLarge + asked.height + bar.height

    Flickable {
        id: page
        visible: !view.form.answered
        anchors { fill: parent; bottomMargin: bar.height }
        contentHeight: asked.height + 2 * Theme.gapLarge
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        T.ScrollBar.vertical: ScrollMark {}

        Column {
            id: asked
            x: Theme.gapLarge
            y: Theme.gapLarge
            width: page.width - 2 * x
            spacing: 12

            ForeignText {
                words: Texts.pollQuestion.arg("\u2068" + view.form.question + "\u2069")
                font: Theme.title
                width: parent.width
                wrapMode: Text.Wrap
                bottomPadding: Theme.gapSmall
            }
            Column {
                width: parent.width
                spacing: view.many ? 8 : 10

                Repeater {
                    model: view.form.options

                    AnswerOption {
                        required property int index
                        required property string modelData
                        width: parent.width
                        number: index + 1
                        compact: view.many
                        text: modelData
                        checked: view.form.chosen === number
                        onClicked: { view.form.choose(number); submit.forceActiveFocus() }
                    }
                }
            }
        }
    }
    Rectangle { // nobody misses an option that lies below the edge
        visible: page.visible && !page.atYEnd
        anchors { left: page.left; right: page.right; bottom: page.bottom }
        height: 64
        gradient: Gradient {
            GradientStop { position: 0; color: "#00FFFFFF" }
            GradientStop { position: 0.6; color: Theme.surface }
        }

        QuietButton {
            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }
            text: Texts.pollMore
            icon.name: "expand_more"
            onClicked: page.flick(0, -1500)
        }
    }
    ThanksView {
        visible: view.form.answered
        anchors { fill: parent; bottomMargin: bar.height }
        answer: view.form.options[view.form.chosen - 1] ?? ""
    }

    PollBar {
        id: bar

        PrimaryButton {
            id: submit
            visible: !view.form.answered
            text: Texts.submit
            enabled: view.form.canSubmit
            onClicked: view.form.submit()
        }
        SecondaryButton {
            visible: view.form.answered
            text: Texts.closing
            onClicked: view.form.close()
        }
        PlainText {
            visible: !view.form.answered
            width: view.width - submit.width - 4 * Theme.gap
            height: submit.height
            text: view.form.notice
            color: Theme.danger
            font: Theme.small
            wrapMode: Text.Wrap
            verticalAlignment: Text.AlignVCenter
        }
    }
    Settling { appeared: view.form.answered }
}

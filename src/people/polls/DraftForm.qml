import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// Where a presenter writes a poll.
Item {
    id: view

    required property CreatePoll author
    readonly property PollDraft draft: author.draft
    readonly property bool saving: author.state === CreatePoll.POLL_PUBLISHING_STATE

    implicitWidth: 640
    implicitHeight: 520

    component Heading: Row {
        property string text
        property string limit
        spacing: 6
        PlainText { text: parent.text; font: Theme.label }
        PlainText { text: parent.limit; font: Theme.small; color: Theme.inkSoft; anchors.baseline: parent.children[0].baseline }
    }

    Flickable {
        id: page
        anchors { fill: parent; bottomMargin: bar.height }
        contentHeight: written.implicitHeight + 2 * Theme.gap
        boundsBehavior: Flickable.StopAtBounds
        clip: true
        enabled: !view.saving
        T.ScrollBar.vertical: ScrollMark {}

        ColumnLayout {
            id: written
            x: Theme.gapLarge
            y: Theme.gap
            width: page.width - 2 * x
            spacing: 10

            Heading { text: Texts.quesCaption; limit: Texts.max300Chars }
            PollTextArea {
                name: Texts.quesCaption
                text: view.draft?.question ?? ""
                charLeft: view.draft?.questionLeft ?? 0
                missing: view.draft?.blank === 0
                onEdited: text => view.draft.question = text
                Layout.fillWidth: true
                Layout.minimumHeight: 72
            }
            Heading { text: Texts.optCaption; limit: Texts.max150Chars; Layout.topMargin: 6 }
            Repeater {
                id: options
                model: view.draft?.options ?? null

                RowLayout {
                    id: option
                    required property int index
                    required property string text
                    required property int charLeft
                    spacing: 10
                    function take() { words.take() }

                    OptionMark { number: option.index + 1 }
                    PollTextArea {
                        id: words
                        name: Texts.option + " " + (option.index + 1)
                        text: option.text
                        charLeft: option.charLeft
                        missing: view.draft?.blank === option.index + 1
                        onEdited: text => view.draft.setOption(option.index, text)
                        Layout.fillWidth: true
                    }
                    IconButton {
                        text: Texts.pollRemoveOption + " " + (option.index + 1)
                        icon.name: PollEmbedIcons.clsCloseBtn
                        enabled: view.draft?.canRemove ?? false
                        onClicked: view.draft.removeOption(option.index)
                    }
                }
            }
            QuietButton {
                text: Texts.addOption
                icon.name: PollEmbedIcons.mc_pollAddOption
                enabled: view.draft?.canAdd ?? false
                onClicked: {
                    view.draft.addOption();
                    options.itemAt(options.count - 1).take();
                }
            }
        }
    }
    PollBar {
        id: bar

        PrimaryButton {
            text: Texts.pollPublish
            enabled: !view.saving
            onClicked: view.author.publishPoll()
        }
        SecondaryButton {
            text: Texts.pollSave
            busy: view.saving
            enabled: !view.saving && (view.draft?.modified ?? false)
            onClicked: view.author.savePoll()
        }
        QuietButton {
            text: Texts.cancelLabel
            onClicked: view.author.cancelPoll()
        }
        PlainText {
            visible: (view.draft?.blank ?? -1) >= 0
            text: Texts.pollBlank
            font: Theme.small
            color: Theme.danger
            anchors.verticalCenter: parent.verticalCenter
        }
    }
}

import QtQuick
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The presenter's side of polls: the saved ones, one that is written, or what came of it.
Item {
    id: view

    required property CreatePoll author
    readonly property bool showsResults: author.state === CreatePoll.POLL_RESULT_STATE

    implicitWidth: 640
    implicitHeight: 580

    PollHead {
        id: head
        title: view.showsResults ? Texts.pollResult : Texts.poll
    }
    Loader {
        anchors { fill: parent; topMargin: head.height }
        sourceComponent: view.showsResults ? results : view.author.draft ? draft : saved
    }
    Component {
        id: draft
        DraftForm { author: view.author }
    }
    Component {
        id: saved
        SavedPolls { author: view.author }
    }
    Component {
        id: results

        Item {
            ResultsView {
                visible: !view.author.previewShown
                anchors { fill: parent; bottomMargin: bar.height }
                results: view.author.results
            }
            PollPreview {
                visible: view.author.previewShown
                anchors { fill: parent; bottomMargin: bar.height }
                author: view.author
            }
            PollBar {
                id: bar

                SecondaryButton {
                    text: view.author.previewShown ? Texts.pollResult : Texts.qLabel
                    onClicked: view.author.previewShown ? view.author.seeResultsClickHandler() : view.author.createPreview()
                }
            }
        }
    }
}

import QtQuick
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// The window of a poll: its head, and below it the question or the results.
Item {
    id: view

    required property Poll window
    readonly property real wantedWidth: content.item?.implicitWidth ?? 0
    readonly property real wantedHeight: head.height + (content.item?.implicitHeight ?? 0) + (bar.visible ? bar.height : 0)

    function fit() { window.fit(wantedWidth, wantedHeight) }
    onWantedWidthChanged: fit()
    onWantedHeightChanged: fit()
    Component.onCompleted: fit()

    PollHead {
        id: head
        title: view.window.title
    }
    Spinner {
        anchors.centerIn: content
        size: 48
        visible: content.status !== Loader.Ready
        running: visible && view.visible
    }
    Loader {
        id: content

        readonly property PollViewer form: view.window.form
        readonly property TabViewer results: view.window.results

        function show() {
            if (form)
                setSource("AnswerForm.qml", {form: form});
            else if (results)
                setSource("ResultsView.qml", {results: results});
            else
                source = "";
        }
        onFormChanged: show()
        onResultsChanged: show()
        Component.onCompleted: show()
        onLoaded: if (Theme.animated) appear.restart()

        anchors { fill: parent; topMargin: head.height; bottomMargin: bar.visible ? bar.height : 0 }
        NumberAnimation on opacity {
            id: appear
            running: false
            from: 0
            to: 1
            duration: 1000
        }
    }
    PollBar { // from the start: nobody waits behind a poll that doesn't come
        id: bar
        visible: view.window.showsResults

        PrimaryButton {
            text: Texts.closing
            skin: "btnBlueStyle"
            onClicked: view.window.closeResults()
        }
    }
}

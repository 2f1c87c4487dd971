import QtQuick
import Classroom.Frame
import Classroom.Samples
import Classroom.Shell
import Classroom.Skins

// What stands in a window of a past class that has no content yet, and when it can't get any.
Row {
    id: samples

    padding: Theme.gap
    spacing: Theme.gap

    component Sample: Rectangle {
        id: sample

        property var prepare
        width: 310
        height: 240
        color: Theme.surface

        SamplePastClass { id: past }
        WindowBoxLoaderPanel {
            anchors.centerIn: parent
            loader: past.windows.movie.loader
            loadingText: Texts.recLoading
            failedText: Texts.recNotLoaded
            tryAgainText: Texts.tryLabel
        }
        Component.onCompleted: prepare(past)
    }
    Sample { prepare: () => {} }
    Sample { prepare: past => past.load(40) }
    Sample { prepare: past => past.failToLoad("The server doesn't answer.") }
}

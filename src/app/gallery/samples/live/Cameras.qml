import QtQuick
import Classroom.Live
import Classroom.Samples
import Classroom.Skins

// The window beside the whiteboard in its states.
Rectangle {
    color: Theme.window

    component Sample: VideoWindow {
        id: sample
        property var prepare
        property SampleVideos logic: SampleVideos {}
        window: logic.window
        width: 244
        height: window.strip.hasChoice ? 180 : 140
        Component.onCompleted: prepare(logic)
    }

    Grid {
        anchors.centerIn: parent
        columns: 3
        spacing: Theme.gapLarge

        Sample { prepare: logic => {} }
        Sample { prepare: logic => logic.sendOwn() }
        Sample { prepare: logic => { logic.sendOwn(); logic.add("Ben Miller") } }
        Sample { prepare: logic => { logic.sendOwn(); logic.add("Ben Miller"); logic.add("Aurelia Constantinescu"); logic.add("Li") } }
        Sample { prepare: logic => { logic.sendOwn(); logic.add("Ben Miller"); logic.stop("Ben Miller") } }
        Sample { prepare: logic => { logic.add("Ben Miller"); logic.pause("Ben Miller") } }
        Sample { prepare: logic => logic.add("Aurelia Constantinescu", false) }
        Sample { prepare: logic => { logic.sendOwn(); logic.add("Ben Miller"); logic.window.inset.showHide() } }
        Sample { prepare: logic => { logic.sendOwn(); logic.add("Ben Miller"); logic.window.inset.drag(0, 200); logic.window.inset.drop() } }
    }
}

import QtQuick
import Classroom.Recording.Voices
import Classroom.Samples

// Somebody was tapped.
Loader {
    SampleSpeakers {
        id: past
        onPlayed: {
            container.clickOperation("petra");
            sourceComponent = view;
        }
    }
    Component {
        id: view
        Speakers { container: past.container }
    }
    Component.onCompleted: past.play(["petra", "ana", "ben", "carl"])
}

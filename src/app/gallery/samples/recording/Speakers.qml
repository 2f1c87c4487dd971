import QtQuick
import Classroom.Recording.Voices
import Classroom.Samples
import Classroom.Skins

// Who was on in past classes, from one to many, and somebody who was only heard.
Flow {
    spacing: Theme.gap

    component Sample: Loader {
        property var streams
        width: 280
        height: 190

        SampleSpeakers {
            id: past
            onPlayed: sourceComponent = view
        }
        Component {
            id: view
            Speakers { container: past.container }
        }
        Component.onCompleted: past.play(streams)
    }
    Sample { streams: ["petra"] }
    Sample { streams: ["petra", "ana"] }
    Sample { streams: ["petra", "ana", "ben", "emil_a_1"] }
    Sample { streams: ["petra", "ana", "ben", "carl", "dora"] }
    Sample { streams: ["emil_a_1"] }
}

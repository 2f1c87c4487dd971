import QtQuick
import Classroom.Samples
import Classroom.Skins
import Classroom.Whiteboard

// For a text, for a figure and for a stroke.
Column {
    padding: Theme.gap
    spacing: Theme.gap

    component Sample: PropertyBar {
        required property string type
        required property SampleProperties sample
        properties: sample.panel
        Component.onCompleted: sample.show(type)
    }
    Sample { type: "text"; sample: SampleProperties {} }
    Sample { type: "rectangle"; sample: SampleProperties {} }
    Sample { type: "freehand"; sample: SampleProperties {} }
}

import QtQuick
import Classroom.AttendeeList
import Classroom.Samples
import Classroom.Skins

// For a presenter, with the raised hands only, and for a pupil.
Row {
    spacing: Theme.gapSmall

    component Sample: Rectangle {
        property bool asPresenter: true
        property int count: 9
        property bool raisedHandsOnly: false
        width: 336
        height: parent.height
        color: Theme.surface

        SampleAttendees { id: list }
        AttendeeListView {
            anchors.fill: parent
            window: list.window
        }
        Component.onCompleted: {
            list.show(asPresenter, count);
            if (raisedHandsOnly) {
                list.window.showRaiseHandView();
                list.window.select(1, true);
            }
        }
    }
    Sample {}
    Sample { count: 60; raisedHandsOnly: true }
    Sample { asPresenter: false }
}

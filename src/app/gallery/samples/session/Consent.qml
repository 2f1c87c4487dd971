import QtQuick
import Classroom.Samples
import Classroom.Session

Item {
    Grid {
        columns: 2

        Repeater {
            model: [AttendeeControlAcceptor.HasNoControl, AttendeeControlAcceptor.HasAudio, AttendeeControlAcceptor.HasGotAudio]

            Item {
                id: cell
                required property int modelData
                width: 512
                height: 384
                clip: true

                SampleAcceptor { id: logic }
                ControlsAcceptor { acceptor: logic }
                Component.onCompleted: logic.ask(modelData)
            }
        }
        Item {
            width: 512
            height: 384

            CPUserInfoAlrt { shown: true }
        }
    }
}

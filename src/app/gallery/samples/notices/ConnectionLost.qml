import QtQuick
import Classroom.Notices
import Classroom.Samples
import Classroom.Shell

Column {
    spacing: 60

    component Place: Item {
        id: place
        required property SampleNotificator manager
        width: 1024
        height: 80
        Notificator { manager: place.manager }
    }

    Place {
        manager: SampleNotificator {
            Component.onCompleted: tell(Texts.connectionLost, Texts.reconnecting, false)
        }
    }
    Place {
        manager: SampleNotificator {
            Component.onCompleted: tell(Texts.connectionLost, Texts.tryLabel, true)
        }
    }
    AVmessages { anchors.horizontalCenter: parent.horizontalCenter }
}

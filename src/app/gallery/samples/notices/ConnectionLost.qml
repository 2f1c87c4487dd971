import QtQuick
import Classroom.Notices
import Classroom.Samples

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
            Component.onCompleted: tell("Your internet connection is lost.", "Trying to reconnect to server...", false)
        }
    }
    Place {
        manager: SampleNotificator {
            Component.onCompleted: tell("Your internet connection is lost.", "Try again", true)
        }
    }
    AVmessages { anchors.horizontalCenter: parent.horizontalCenter }
}

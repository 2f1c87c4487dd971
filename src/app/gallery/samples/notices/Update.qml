import QtQuick
import Classroom.Notices

Column {
    component Offer: Item {
        id: offer
        property bool mandatory
        width: 1024
        height: 384
        AppUpdateView {
            update: QtObject {
                readonly property bool open: true
                readonly property bool mandatory: offer.mandatory
                readonly property string currentVer: "1.6.6"
                readonly property string updateVer: "1.7.0"
            }
        }
    }
    Offer {}
    Offer { mandatory: true }
}

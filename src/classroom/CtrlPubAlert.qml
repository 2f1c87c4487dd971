import QtQuick
import QtQuick.Layouts
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

// The user's camera sends next to nothing: go on like this, or without it?
DialogFrame {
    id: alert

    required property InClassNotices notices

    shown: notices.publisherAlert !== InClassNotices.Closed
    title: Texts.lowBandwidthTitle
    boxWidth: 432
    Keys.onBackPressed: notices.closeCPAlrt()
    Keys.onEscapePressed: notices.closeCPAlrt()

    PlainText {
        text: alert.notices.publisherAlert === InClassNotices.DegradeDueToRec ? Texts.lowBandwidthReceiver
            : alert.notices.publisherAlert === InClassNotices.DegradeDueToPub ? Texts.lowBandwidthOwn : Texts.lowBandwidth
        wrapMode: Text.Wrap
        Layout.fillWidth: true
    }
    actions: [
        SecondaryButton { text: Texts.stopVideoLabel; onClicked: alert.notices.stopVideo() },
        PrimaryButton { text: Texts.continueLabel; onClicked: alert.notices.closeCPAlrt() }
    ]
}

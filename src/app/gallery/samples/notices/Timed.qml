import QtQuick
import Classroom.Notices
import Classroom.Samples
import Classroom.Shell

Item {
    component Message: MsgStripView {
        property string text
        width: parent.width
        height: 250
        strip: SampleStrip {}
        Component.onCompleted: strip.timed(text, true)
    }

    Message { text: Texts.DVWritingControls }
    Message { y: 250; text: Texts.DVNoWritingControls + " " + Texts.DVNoAudioControls + " " + Texts.DVNoVideoControls }
    MsgStripView {
        anchors.fill: parent
        strip: SampleStrip { Component.onCompleted: timed(Texts.newMessages.arg(3), false) }
    }
}

import QtQuick
import Classroom.Notices
import Classroom.Samples
import Classroom.Shell

Item {
    component Strip: MsgStripView {
        width: parent.width
        height: 60
    }

    Strip { strip: SampleStrip { Component.onCompleted: top(Texts.DVInvalidClsLnk, true, 230, "btnErrorIcon") } }
    Strip { y: 60; strip: SampleStrip { Component.onCompleted: top(Texts.DVPasswdSentMail, false, 660, "btnSuccessIcon") } }
    Strip { y: 120; strip: SampleStrip { Component.onCompleted: top("  " + Texts.wbUploading, false, 800) } }
    Strip { y: 180; strip: SampleStrip { Component.onCompleted: top(" " + Texts.DVErrConv, true, 800) } }
    MsgStripView {
        y: 260
        width: parent.width
        height: 150
        strip: SampleStrip { Component.onCompleted: heading(Texts.classMsg2, 0, 1024) }
    }
    MsgStripView {
        y: 420
        width: parent.width
        height: 340
        strip: SampleStrip { Component.onCompleted: information(Texts.DVParmaTitle, Texts.DVParmaMsg) }
    }
}

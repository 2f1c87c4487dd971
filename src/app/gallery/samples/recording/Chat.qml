import QtQuick
import Classroom.Recording.Chat
import Classroom.Samples
import Classroom.Skins

// What was said in past classes: as one watches, after a jump into a long chat, with the rest of it, and before
// anybody has written.
Row {
    id: samples

    spacing: Theme.gapSmall

    component Sample: Rectangle {
        property var prepare
        width: 246
        height: samples.height
        color: Theme.surface

        SamplePastClass { id: past }
        ChatPane {
            id: pane
            anchors.fill: parent
            chat: past.chat
        }
        Component.onCompleted: prepare(past, pane)
    }
    Sample { prepare: past => past.openLesson(120) }
    Sample {
        prepare: (past, pane) => {
            past.openQuiz(490);
            Qt.callLater(pane.positionViewAtEnd);
        }
    }
    Sample {
        prepare: (past, pane) => {
            past.openQuiz(490);
            past.chat.moreMsgs_loadHandler();
            past.chat.moreMsgs_loadHandler();
            Qt.callLater(pane.positionViewAtEnd);
        }
    }
    Sample { prepare: past => past.openLesson(0) }
}

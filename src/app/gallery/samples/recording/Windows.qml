import QtQuick
import Classroom.Recording.Chat
import Classroom.Recording.Windows
import Classroom.Samples
import Classroom.Skins

// The windows of a past class: in the panel, above the board, under the hand that resizes one, and as bars.
Grid {
    id: samples

    columns: 2

    component Sample: Rectangle {
        id: stage

        property var prepare
        width: samples.width / 2
        height: samples.height / 2
        color: Theme.stage
        clip: true

        SamplePastClass { id: past }
        Rectangle {
            width: parent.width - past.windows.panelWidth
            height: parent.height
            color: Theme.surface
        }
        PlaybackWindow {
            box: past.windows.video
            Rectangle { anchors.fill: parent; color: "black" }
        }
        PlaybackWindow {
            box: past.windows.movie
            Rectangle { anchors.fill: parent; color: "#20507A" }
        }
        PlaybackWindow {
            box: past.windows.chat
            ChatPane {
                anchors.fill: parent
                chat: past.chat
            }
        }
        Component.onCompleted: {
            past.windows.room = Qt.size(width, height);
            past.openLesson(120);
            prepare(past, past.windows);
            past.settle();
        }
    }
    Sample { prepare: () => {} }
    Sample {
        prepare: (past, windows) => {
            windows.chat.clickPop();
            past.showFilm();
        }
    }
    Sample {
        prepare: (past, windows) => {
            past.showFilm();
            past.settle();
            windows.movie.pressEdge(4);
            windows.movie.dragEdge(320, 300);
        }
    }
    Sample {
        prepare: (past, windows) => {
            past.showFilm();
            for (const each of [windows.chat, windows.movie]) {
                each.pressMinimize();
                each.clickMinimize();
            }
        }
    }
}

import QtQuick
import Classroom.RecordedBoard
import Classroom.Recording.Chat
import Classroom.Recording.Voices
import Classroom.Recording.Windows
import Classroom.Samples
import Classroom.Skins

// The windows of a past class at half their size: in the panel, above the board, under the hand that resizes one,
// and as small bars, one of which shows a mouse what is in it.
Grid {
    id: samples

    columns: 2

    component Sample: Item {
        id: cell

        property var prepare
        width: samples.width / 2
        height: samples.height / 2
        clip: true

        SamplePastClass { id: past }
        SamplePastBoard { id: lesson }
        SampleSpeakers { id: people }
        Rectangle {
            width: 2 * cell.width
            height: 2 * cell.height
            scale: 0.5
            transformOrigin: Item.TopLeft
            color: Theme.stage

            Loader {
                width: parent.width - past.windows.panelWidth
                height: parent.height
                active: lesson.board !== null
                sourceComponent: RecordedBoardView { board: lesson.board }
            }
            PlaybackWindow {
                box: past.windows.video
                Loader {
                    anchors.fill: parent
                    active: people.container !== null
                    sourceComponent: Speakers { container: people.container }
                }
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
        }
        Component.onCompleted: {
            past.windows.room = Qt.size(2 * width, 2 * height);
            past.openLesson(100);
            lesson.openLesson(100);
            people.play(["petra", "ana"]);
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
            windows.chat.clickPop();
            windows.chat.iconClass = "chat";
            past.settle();
            windows.chat.pressEdge(4);
            windows.chat.dragEdge(380, 520);
        }
    }
    Sample {
        prepare: (past, windows) => {
            past.showFilm();
            for (const each of [windows.chat, windows.movie]) {
                each.pressMinimize();
                each.clickMinimize();
            }
            past.settle();
            past.hoverFilm();
        }
    }
}

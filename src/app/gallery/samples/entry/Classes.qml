import QtQuick
import Classroom.Entry
import Classroom.Samples
import Classroom.Shell

SessionListView {
    component: QtObject {
        property string userName: "Ana Lopes"
        property bool launching: false
        property QtObject popUp: QtObject {
            property bool open: false
            property bool busy: false
            property string link: ""
            property string error: ""
        }
        property SampleStrip strip: SampleStrip {}
        property QtObject pages: QtObject {
            signal scrollToTop
            property var tabs: [Texts.DVLiveAndUPCmngCls, Texts.DVPastCls]
            property int selectedTab: 0
            property bool tabsEnabled: true
            property bool listShown: true
            property bool busy: false
            property bool loadingMore: false
            property bool pullReady: false
            property bool moreShown: false
            property string pullText: ""
            readonly property var photos: ({of: address => null})
            property ListModel rows: ListModel {
                Component.onCompleted: {
                    const row = fields => append(Object.assign({title: "", startTime: "", duration: "", picture: "",
                        presenter: "", marker: "", nextTime: "", timeLeft: "", live: false, registrations: "",
                        payment: false, recording: "", action: "", waiting: false}, fields));
                    row({title: "Algebra, lesson 7", startTime: "Today, 10:30", duration: "60 min",
                        presenter: "Maria Sousa", live: true, registrations: "24 registrations", action: "launch"});
                    row({title: "Reading circle", startTime: "Today, 14:00", duration: "45 min",
                        presenter: "Ben Okafor", marker: Texts.DVReccuringCls, nextTime: "Thu, 14:00",
                        timeLeft: "2 h 10 min", action: "join"});
                    row({title: "The water cycle and why it matters to every farmer in the valley",
                        startTime: "Tomorrow, 09:00", duration: "90 min", presenter: "Chen Wei", payment: true});
                    row({title: "Open practice room", presenter: "Maria Sousa", marker: Texts.DVPermaCls,
                        action: "join", waiting: true});
                }
            }
        }
    }
}

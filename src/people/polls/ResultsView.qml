import QtQuick
import QtQuick.Layouts
import Classroom.Polls
import Classroom.Shell
import Classroom.Skins

// What the class has answered, in three views.
Item {
    id: view

    required property TabViewer results

    implicitWidth: 700
    implicitHeight: 460

    ColumnLayout {
        anchors { fill: parent; leftMargin: Theme.gapLarge; rightMargin: Theme.gapLarge; topMargin: Theme.gap; bottomMargin: 8 }
        spacing: 12

        ForeignText {
            id: question
            words: view.results.question
            font: Theme.heading
            wrapMode: Text.Wrap
            maximumLineCount: 2
            elide: Text.ElideRight
            Layout.fillWidth: true

            MouseArea {
                id: finger
                anchors.fill: parent
                hoverEnabled: true
            }
            ResultTip { // the whole of a question that was cut
                visible: question.truncated && finger.containsMouse
                y: parent.height + 4
                width: parent.width
                text: question.text
            }
            z: 1
        }
        Row {
            spacing: -1 // they share their borders

            component TabButton: PollIconButton {
                objClassOver: objClassUp
                objLabelUpColor: Theme.inkSoft
                objLabelOverColor: Theme.ink
                objLabelDownColor: Theme.accentPressed
                fntSize: Theme.label.pixelSize
                fntWeight: Theme.label.weight
            }

            TabButton {
                isFirst: true
                text: Texts.pollBars
                objClassUp: PollEmbedIcons.mc_pollBarChartBtn
                objClassDown: PollEmbedIcons.mc_pollBarChartSelectedBtn
                checked: view.results.view === TabViewer.Bars
                onClicked: view.results.view = TabViewer.Bars
            }
            TabButton {
                text: Texts.pollPie
                objClassUp: PollEmbedIcons.mc_pollPieChartBtn
                objClassDown: PollEmbedIcons.mc_pollPieChartSelectedBtn
                checked: view.results.view === TabViewer.Pie
                onClicked: view.results.view = TabViewer.Pie
            }
            TabButton {
                isLast: true
                text: Texts.pollVoters
                objClassUp: PollEmbedIcons.mc_pollListChartBtn
                objClassDown: PollEmbedIcons.mc_pollListChartSelectedBtn
                checked: view.results.view === TabViewer.Voters
                onClicked: view.results.view = TabViewer.Voters
            }
        }
        Item {
            Layout.fillWidth: true
            Layout.fillHeight: true

            component Tab: Loader {
                property int shows
                anchors.fill: parent
                active: view.results.view === shows
                onLoaded: if (Theme.animated) appear.restart()
                NumberAnimation on opacity {
                    id: appear
                    running: false
                    from: 0
                    to: 1
                    duration: 400
                }
            }
            Tab { shows: TabViewer.Bars; sourceComponent: BarsView { results: view.results } }
            Tab { shows: TabViewer.Pie; sourceComponent: PieView { results: view.results } }
            Tab { shows: TabViewer.Voters; sourceComponent: VotersView { results: view.results } }
        }
    }
}

import QtQuick
import QtQuick.Templates as T
import Classroom.Live
import Classroom.Skins

// Everybody else with a camera, by name. The one who is large now is marked.
Rectangle {
    id: view

    required property RndHList strip

    color: "#3A3838"

    ListView {
        id: list
        anchors { fill: parent; leftMargin: Theme.gapTiny; rightMargin: Theme.gapTiny; topMargin: -4 } // room for fingers
        orientation: ListView.Horizontal
        boundsBehavior: Flickable.StopAtBounds
        spacing: Theme.gapTiny
        model: view.strip.entries
        clip: true
        function show(index: int) { positionViewAtIndex(index, ListView.Contain) }

        delegate: T.Button {
            id: person
            required property int index
            required property string userName
            required property var model // whether he can be chosen: `enabled` is the button's own word
            readonly property bool isBig: !model.enabled

            width: Math.max(64, Math.min(116, name.implicitWidth + 20))
            height: 44
            topInset: 8
            bottomInset: 4
            topPadding: topInset
            bottomPadding: bottomInset
            horizontalPadding: 8
            text: userName
            enabled: !isBig
            onClicked: view.strip.choose(index)
            onIsBigChanged: if (isBig) Qt.callLater(list.show, index) // the list may still be laying out its rows

            contentItem: ForeignText {
                id: name
                words: person.text
                font: Theme.small
                color: person.isBig ? Theme.stage : Theme.inkOnStage
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
            }
            background: Rectangle {
                radius: Theme.radiusSmall
                color: person.isBig ? "#349CFD" : person.down ? "#6B6969" : "#524F4F"
                FocusRing { control: person; gap: 0; border.color: Theme.inkOnStage }
            }
        }
    }
}

import QtQuick
import QtQuick.Templates as T
import Classroom.Recording.Chat
import Classroom.Shell
import Classroom.Skins

// What was said in a past class, the newest line at the bottom.
ListView {
    id: pane

    required property ChatContainer chat

    property bool followsNewest: true // until somebody reads further up

    function showNewest() {
        if (followsNewest)
            positionViewAtBeginning();
    }

    onMovementStarted: followsNewest = false // nothing pulls against a finger
    onMovementEnded: followsNewest = atYEnd
    onWidthChanged: Qt.callLater(showNewest)
    onHeightChanged: Qt.callLater(showNewest)
    model: chat
    verticalLayoutDirection: ListView.BottomToTop
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    spacing: 6
    leftMargin: Theme.gapSmall
    rightMargin: Theme.gapSmall
    T.ScrollBar.vertical: ScrollMark {
        onPressedChanged: pane.followsNewest = !pressed && pane.atYEnd // it moves the list without a word
    }

    delegate: Item {
        id: line

        required property int index
        required property string words

        width: pane.width - 2 * Theme.gapSmall
        height: paper.height
        Accessible.role: Accessible.StaticText
        Accessible.name: words

        Rectangle {
            id: paper
            width: Math.min(text.implicitWidth, line.width)
            height: text.height
            radius: Theme.radius
            color: Theme.surfaceSunken

            TextEdit {
                id: text
                width: Math.min(implicitWidth, line.width)
                padding: 8
                leftPadding: 10
                rightPadding: 10
                readOnly: true
                selectByMouse: false
                textFormat: TextEdit.RichText // so that the document keeps its formats; none is read from text
                font { family: Theme.family; pixelSize: 14 }
                color: Theme.ink
                selectionColor: Theme.accent
                wrapMode: TextEdit.Wrap
                Accessible.ignored: true // its text is the line's own name
                Component.onCompleted: pane.chat.write(line.index, textDocument)

                // A mouse selects. A finger has to scroll, and would select instead.
                HoverHandler {
                    acceptedDevices: PointerDevice.Mouse
                    onHoveredChanged: if (hovered && !finger.active) text.selectByMouse = true
                }
                PointHandler {
                    id: finger
                    acceptedDevices: PointerDevice.TouchScreen
                    onActiveChanged: if (active) text.selectByMouse = false
                }
            }
        }
    }
    header: Item { height: Theme.gapSmall }
    footer: Item { // stands above the oldest line
        width: pane.width - 2 * Theme.gapSmall
        height: more.visible ? more.height + 2 * Theme.gapSmall : Theme.gapSmall

        SecondaryButton {
            id: more
            width: parent.width
            anchors.centerIn: parent
            visible: pane.chat.hasMore
            face: "PreviousChatBtnSkin"
            text: Texts.recOlderChat
            onClicked: {
                pane.followsNewest = false;
                const oldest = pane.count - 1; // goes to the bottom, where this list begins: reading goes on above it
                pane.chat.moreMsgs_loadHandler();
                pane.forceLayout();
                pane.positionViewAtIndex(oldest, ListView.Beginning);
            }
        }
    }
    Connections {
        target: pane.chat
        function onNewestShown() {
            pane.followsNewest = true;
            Qt.callLater(pane.showNewest);
        }
        function onRowsInserted() { Qt.callLater(pane.showNewest) }
    }

    PlainText {
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.gap
        visible: pane.count === 0
        text: Texts.emptyChat
        color: Theme.inkSoft
        wrapMode: Text.Wrap
        horizontalAlignment: Text.AlignHCenter
    }
}

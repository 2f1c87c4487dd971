import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Chat
import Classroom.Shell
import Classroom.Skins

// One conversation, newest at the bottom, and what this user writes into it.
Item {
    id: view

    required property ChatContainer window
    readonly property bool writes: input.writes

    ColumnLayout {
        anchors.fill: parent
        spacing: 0

        SecondaryButton {
            id: receiver
            visible: view.window.choosesReceiver
            text: Texts.DVChatWith + " " + view.window.receiverName
            skin: "lblReceiverStyle"
            Layout.margins: Theme.gapSmall
            Layout.alignment: Qt.AlignRight
            Layout.maximumWidth: 400
            leftPadding: horizontalPadding + (Theme.rightToLeft ? opens.width : 0)
            rightPadding: horizontalPadding + (Theme.rightToLeft ? 0 : opens.width)
            focusPolicy: Qt.TabFocus // a tap leaves the keyboard to whoever writes
            onClicked: view.window.showReceiverList()

            Icon { // says that there are others to write to
                id: opens
                name: "expand_more"
                size: 20
                color: Theme.accent
                anchors { right: parent.right; rightMargin: Theme.gapSmall + 4; verticalCenter: parent.verticalCenter }
            }
            Badge {
                anchors { right: parent.right; rightMargin: -4; top: parent.top; topMargin: 2 - Theme.gapSmall }
                text: view.window.unread || ""
            }
        }
        T.AbstractButton {
            id: notice
            visible: text !== ""
            enabled: view.window.noticeOpens
            text: view.window.notice
            padding: Theme.gapSmall
            implicitHeight: Math.max(enabled ? Theme.touch : 0, implicitContentHeight + 2 * padding)
            focusPolicy: Qt.TabFocus // a tap leaves the keyboard to the class
            onClicked: view.window.openNotice()
            Layout.fillWidth: true

            contentItem: RowLayout {
                PlainText {
                    Accessible.ignored: true
                    text: notice.text
                    font: Theme.small
                    color: Theme.accentPressed
                    wrapMode: Text.Wrap
                    elide: Text.ElideRight
                    maximumLineCount: 4 // whatever somebody is called
                    Layout.fillWidth: true
                }
                Icon {
                    visible: notice.enabled
                    name: Theme.rightToLeft ? "chevron_left" : "chevron_right"
                    color: Theme.accent
                }
            }
            background: Rectangle {
                color: notice.down ? Theme.surfaceSunken : Theme.accentSoft

                FocusRing {
                    control: notice
                    gap: 0
                }
            }
        }

        ListView {
            id: messages
            cacheBuffer: 0 // what is made ahead is missed when the conversation gets shorter meanwhile

            property bool followsNewest: true // until somebody reads further up
            property bool hasNewer: false     // than what he reads
            function showNewest() {
                if (followsNewest)
                    positionViewAtBeginning();
            }
            function goToNewest() {
                followsNewest = true;
                Qt.callLater(showNewest);
            }
            onFollowsNewestChanged: hasNewer = false
            onMovementStarted: followsNewest = false // nothing pulls against a finger
            onMovementEnded: followsNewest = atYEnd
            // The words wrap anew in another width, some time after it has changed.
            onContentHeightChanged: Qt.callLater(showNewest)
            onHeightChanged: Qt.callLater(showNewest)

            model: view.window.conversation
            verticalLayoutDirection: ListView.BottomToTop
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            spacing: 6
            leftMargin: Theme.gapSmall
            rightMargin: Theme.gapSmall
            Layout.fillWidth: true
            Layout.fillHeight: true
            T.ScrollBar.vertical: ScrollMark {
                onPressedChanged: messages.followsNewest = !pressed && messages.atYEnd // it moves the list without a word
            }

            delegate: ChatBubble { width: messages.width - 2 * Theme.gapSmall }
            header: Item { height: Theme.gapSmall }
            footer: Item { // stands above the oldest message
                width: messages.width - 2 * Theme.gapSmall
                height: older.visible ? older.height : Theme.gapSmall

                QuietButton {
                    id: older
                    anchors.horizontalCenter: parent.horizontalCenter
                    visible: view.window.conversation?.hasOlder ?? false
                    text: Texts.chatOlder
                    skin: "SeeMoreBtnSkin"
                    onClicked: {
                        messages.followsNewest = false;
                        const oldest = messages.count - 1; // goes to the bottom: reading goes on above it
                        view.window.showOlder();
                        messages.forceLayout();
                        messages.positionViewAtIndex(oldest, ListView.Beginning); // which is below
                    }
                }
            }
            Connections {
                target: view.window.conversation
                function onNewestShown() { messages.goToNewest() }
                function onRowsInserted(parent, first) {
                    if (first === 0) // else a page of older ones
                        messages.hasNewer = !messages.followsNewest;
                }
            }

            PlainText {
                anchors.centerIn: parent
                width: parent.width - 2 * Theme.gap
                visible: messages.count === 0 && !view.window.loading
                text: Texts.emptyChat
                color: Theme.inkSoft
                wrapMode: Text.Wrap
                horizontalAlignment: Text.AlignHCenter
            }
            Spinner {
                anchors.centerIn: parent
                running: visible
                visible: view.window.loading
            }
            SecondaryButton {
                visible: messages.hasNewer
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: Theme.gapSmall }
                text: Texts.chatNewer
                icon.name: "expand_more"
                onClicked: messages.goToNewest()
            }
        }
        ChatInput {
            id: input
            window: view.window
            Layout.fillWidth: true
        }
    }
    ChatReceivers {
        x: Theme.rightToLeft ? Theme.gapSmall : view.width - width - Theme.gapSmall
        y: Theme.touch + Theme.gapLarge
        window: view.window
        opener: receiver
        field: input.field
    }
}

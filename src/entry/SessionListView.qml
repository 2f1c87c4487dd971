import QtQuick
import QtQuick.Layouts
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// The user's classes.
PreClassScreen {
    id: screen
    readonly property var pages: component.pages

    Rectangle {
        anchors.fill: parent
        color: Theme.window
    }

    Item {
        anchors.fill: parent
        enabled: !screen.component.launching && !screen.component.popUp.open && !screen.component.popUp.busy

        Rectangle {
            id: bar
            width: parent.width
            height: Theme.bar + Theme.gapSmall
            color: Theme.surface

            RowLayout {
                anchors { fill: parent; leftMargin: Theme.gap; rightMargin: Theme.gap }
                spacing: Theme.gapSmall

                Avatar { name: screen.component.userName }
                PlainText {
                    text: screen.component.userName
                    font: Theme.heading
                    Layout.fillWidth: true
                }
                SecondaryButton {
                    visible: screen.pages.selectedTab === 0
                    text: Texts.DVEnterClsLnk
                    skin: "ClassLinkButtonSkin"
                    onClicked: screen.component.openClassLink()
                }
                QuietButton {
                    text: Texts.signOutLabel
                    skin: "SignOutButtonSkin"
                    onClicked: screen.component.signOut()
                }
            }
            Rectangle {
                width: parent.width
                height: 1
                anchors.bottom: parent.bottom
                color: Theme.line
            }
        }

        TabStrip {
            id: tabs
            tabs: screen.pages.tabs
            currentIndex: screen.pages.selectedTab
            enabled: screen.pages.tabsEnabled
            anchors { top: bar.bottom; topMargin: Theme.gapSmall; horizontalCenter: parent.horizontalCenter }
            onPicked: index => screen.pages.pickTab(index)
        }

        Item {
            id: area
            anchors { top: tabs.bottom; bottom: parent.bottom; left: parent.left; right: parent.right; margins: Theme.gapSmall }
            anchors.bottomMargin: 0 // the classes go on below the display's edge
            clip: true

            ListView {
                id: list
                anchors.horizontalCenter: parent.horizontalCenter
                width: Math.min(parent.width - 2 * Theme.gapSmall, 960)
                height: parent.height
                visible: screen.pages.listShown
                model: screen.pages.rows
                cacheBuffer: 2000
                delegate: ClassRow {
                    width: list.width
                    photo: screen.pages.photos.of(picture)
                    onActed: screen.component.act(index)
                }
                footer: Item { height: Theme.gapSmall }

                // Beyond the first row the list lies at a negative position, as long as the finger holds it there.
                readonly property real scroll: contentY - originY
                onDraggingVerticallyChanged: {
                    if (draggingVertically)
                        screen.pages.pressList();
                    else
                        screen.pages.releaseList(scroll);
                }
                onScrollChanged: {
                    if (draggingVertically)
                        screen.pages.moveList(scroll, contentHeight, height, scroll + height >= contentHeight);
                }
                Connections {
                    target: screen.pages
                    function onScrollToTop() { list.positionViewAtBeginning(); }
                }
            }

            Row {
                id: pull
                readonly property color ink: screen.pages.pullReady ? Theme.accent : Theme.inkSoft
                visible: screen.pages.pullText !== ""
                spacing: Theme.gapSmall
                y: Math.max(4, -list.scroll / 2 - height / 2)
                anchors.horizontalCenter: parent.horizontalCenter

                Icon {
                    name: "arrow_downward"
                    size: 20
                    color: pull.ink
                    rotation: screen.pages.pullReady ? 180 : 0
                    Behavior on rotation { NumberAnimation { duration: Theme.quick } }
                }
                PlainText {
                    text: screen.pages.pullText
                    font: Theme.label
                    color: pull.ink
                }
            }
            Rectangle { // the last class lies beneath it while the next ones load
                visible: screen.pages.moreShown || screen.pages.loadingMore
                width: more.width + 2 * Theme.gap
                height: more.height + 2 * Theme.gapSmall
                radius: height / 2
                color: Theme.accentSoft
                anchors { bottom: parent.bottom; bottomMargin: Theme.gapSmall; horizontalCenter: parent.horizontalCenter }

                Row {
                    id: more
                    anchors.centerIn: parent
                    spacing: Theme.gapSmall

                    Spinner {
                        size: 20
                        visible: screen.pages.loadingMore
                    }
                    Icon {
                        name: "arrow_upward"
                        size: 20
                        color: Theme.accent
                        visible: !screen.pages.loadingMore
                    }
                    PlainText {
                        text: screen.pages.loadingMore ? Texts.loadingMoreClasses : Texts.DVRelSwipeToLoadCls
                        font: Theme.label
                        color: Theme.accent
                    }
                }
            }
            Spinner {
                anchors.centerIn: parent
                size: 44
                running: screen.pages.busy || screen.component.launching
                visible: running
            }
        }

        MsgStripView {
            anchors { fill: parent; topMargin: area.y }
            strip: screen.component.strip
        }
    }

    DialogFrame {
        id: dialog
        readonly property var popUp: screen.component.popUp

        shown: popUp.open
        title: Texts.DVEnterClsLnk
        onShownChanged: {
            if (!shown)
                return;
            linkField.forceActiveFocus();
            linkField.selectAll(); // the link of the class before: the next one replaces it
        }
        Keys.onBackPressed: popUp.hidePopUp()
        Keys.onEscapePressed: popUp.hidePopUp()

        TextEntry {
            id: linkField
            placeholderText: Texts.DVClsLnk
            text: dialog.popUp.link
            error: dialog.popUp.error
            onErrorChanged: {
                if (error === "" || !dialog.shown)
                    return;
                forceActiveFocus();
                selectAll(); // another link replaces the one that leads nowhere
            }
            enterKey: Qt.EnterKeyGo
            inputMethodHints: Qt.ImhUrlCharactersOnly | Qt.ImhNoAutoUppercase
            Layout.fillWidth: true
            onEdited: dialog.popUp.link = text
            onAccepted: dialog.popUp.submit()
        }
        actions: [
            QuietButton {
                text: Texts.cancelLabel
                onClicked: dialog.popUp.hidePopUp()
            },
            PrimaryButton {
                text: Texts.enterClass
                busy: dialog.popUp.busy
                onClicked: dialog.popUp.submit()
            }
        ]
    }
}

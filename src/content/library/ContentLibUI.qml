import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.ContentLibrary
import Classroom.Skins

// The library over the class: folders at the left, their files at the right, and the way back at the top.
FocusScope {
    id: screen

    required property ContentLibMediator mediator
    required property QtObject texts
    readonly property RHSList list: mediator.list

    focus: true
    Keys.onEscapePressed: mediator.back()
    Keys.onBackPressed: mediator.back()

    Rectangle {
        anchors.fill: parent
        radius: Theme.radiusLarge
        color: Theme.window
        Shadow {}
    }
    Item { id: nowhere } // the screen itself would give the keys back to its search box
    MouseArea {
        anchors.fill: parent
        onPressed: nowhere.forceActiveFocus()
        onWheel: wheel => wheel.accepted = true
    }

    RowLayout {
        id: header
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.gapSmall; rightMargin: Theme.gap }
        spacing: Theme.gapSmall

        IconButton {
            skin: "Back2VCButtonSkin"
            text: screen.texts.libraryBack
            onClicked: screen.mediator.back()
        }
        PlainText {
            text: screen.texts.libraryTitle
            font: Theme.title
            Layout.fillWidth: true
        }
        IconButton {
            visible: screen.mediator.refreshShown
            skin: "RefreshButtonSkin"
            text: screen.texts.refresh
            onClicked: screen.mediator.refresh()
        }
        TextEntry {
            id: searchBox
            placeholderText: screen.texts.searchDefaultText
            maximumLength: 50
            enterKey: Qt.EnterKeySearch
            roomAtEnd: Theme.touch
            field.Accessible.name: screen.texts.searchDefaultText
            Layout.preferredWidth: 320
            onAccepted: { screen.mediator.search(text); nowhere.forceActiveFocus() }

            IconButton {
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                icon.name: "search"
                text: screen.texts.searchLabel
                onClicked: { screen.mediator.search(searchBox.text); nowhere.forceActiveFocus() }
            }
            Connections {
                target: screen.mediator
                function onSearchTextChanged() { searchBox.text = screen.mediator.searchText }
            }
        }
    }

    Card {
        id: folders
        anchors { left: parent.left; top: header.bottom; bottom: parent.bottom; margins: Theme.gap; topMargin: Theme.gapSmall }
        width: 260
        padding: Theme.gapTiny

        contentItem: ListView {
            id: tree
            clip: true
            model: screen.mediator.tree.rows
            boundsBehavior: Flickable.StopAtBounds
            T.ScrollBar.vertical: ScrollMark {}
            delegate: ListRow {
                id: folder
                required property int index
                required property string label
                required property int depth
                required property string count
                required property bool hasChildren
                required property bool isOpen
                width: tree.width
                implicitHeight: Theme.touch
                leftPadding: 12 + Math.min(depth, 12) * 16
                rightPadding: 12
                text: label
                font: Theme.label
                icon.name: isOpen ? "folder_open" : "folder"
                highlighted: screen.mediator.tree.selectedIndex === index
                divided: false
                onClicked: screen.mediator.tree.tap(index)

                PlainText {
                    text: folder.count
                    font: Theme.small
                    color: Theme.inkSoft
                }
                Icon {
                    name: folder.isOpen ? "expand_less" : "expand_more"
                    size: 20
                    color: Theme.inkSoft
                    opacity: folder.hasChildren ? 1 : 0
                }
            }
        }
    }

    Column { // the files are here, but not the folders
        anchors.centerIn: folders
        width: folders.width - 2 * Theme.gap
        spacing: Theme.gap
        visible: screen.mediator.foldersMissing && !screen.mediator.busy && screen.mediator.content !== ContentLibMediator.Unreachable

        Icon {
            anchors.horizontalCenter: parent.horizontalCenter
            name: "cloud_off"
            size: 48
            color: Theme.inkSoft
        }
        SecondaryButton {
            anchors.horizontalCenter: parent.horizontalCenter
            text: screen.texts.tryLabel
            onClicked: screen.mediator.refresh()
        }
    }

    Item {
        id: area
        readonly property bool hasFiles: screen.mediator.content === ContentLibMediator.Files
        anchors { left: folders.right; right: parent.right; top: folders.top; bottom: bar.visible ? bar.top : parent.bottom; rightMargin: Theme.gap; leftMargin: Theme.gap; bottomMargin: Theme.gapSmall }

        RowLayout {
            id: heading
            width: parent.width
            height: 36
            visible: screen.list.header !== "" && screen.mediator.content !== ContentLibMediator.Unreachable
            PlainText {
                text: screen.list.header
                font: Theme.heading
                elide: Text.ElideMiddle
                Layout.fillWidth: true
            }
            PlainText {
                visible: screen.list.fileCount !== "" && area.hasFiles
                text: screen.list.fileCount === "1" ? screen.texts.fileCountOne : screen.texts.fileCount.arg(screen.list.fileCount)
                font: Theme.small
                color: Theme.inkSoft
            }
        }

        GridView {
            id: files
            anchors { top: heading.bottom; topMargin: Theme.gapSmall; left: parent.left; right: parent.right; rightMargin: -Theme.gapSmall; bottom: paging.visible ? paging.top : parent.bottom }
            visible: area.hasFiles
            opacity: screen.mediator.busy ? 0.4 : 1
            clip: true
            cellWidth: Math.floor(width / Math.max(1, Math.min(5, Math.floor(width / 130))))
            cellHeight: 140
            model: screen.list.files
            delegate: Item {
                id: cell
                required property int index
                required property var model
                width: files.cellWidth
                height: files.cellHeight

                FileItemRenderer {
                    width: parent.width - Theme.gapSmall
                    height: parent.height - Theme.gapSmall
                    label: cell.model.label
                    type: cell.model.type
                    state_: cell.model.state
                    picture: cell.model.icon
                    chosen: cell.model.selected
                    added: cell.model.added
                    texts: screen.texts
                    onClicked: screen.list.tapFile(cell.index)
                }
            }
            readonly property real scroll: contentY - originY
            onScrollChanged: if (draggingVertically) screen.list.moveList(scroll, contentHeight - height)
            onDraggingVerticallyChanged: if (!draggingVertically) screen.list.releaseList()
        }

        component PullMark: Rectangle {
            property alias icon: arrow.name
            property alias text: words.text
            width: row.width + 2 * Theme.gap
            height: 36
            radius: height / 2
            color: Theme.accent
            anchors.horizontalCenter: files.horizontalCenter
            Row {
                id: row
                anchors.centerIn: parent
                spacing: Theme.gapSmall
                Icon { id: arrow; size: 20; color: Theme.inkOnAccent }
                PlainText { id: words; font: Theme.label; color: Theme.inkOnAccent }
            }
        }
        PullMark {
            visible: screen.list.pull === RHSList.Previous
            y: files.y + Theme.gapSmall
            icon: "arrow_downward"
            text: screen.texts.DVLoadPrevContent
        }
        PullMark {
            visible: screen.list.pull === RHSList.More
            y: files.y + files.height - height - Theme.gapSmall
            icon: "arrow_upward"
            text: screen.texts.DVLoadMoreContentMsg
        }

        Row {
            id: paging
            readonly property PagingComponent pages: screen.list.paging
            visible: area.hasFiles && screen.list.pagingNeeded
            height: Theme.touch
            anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }

            QuietButton {
                text: screen.texts.prevtext
                enabled: paging.pages.isPrevButtonEnabled && !screen.mediator.busy
                onClicked: paging.pages.OnPrevMouseClick()
            }
            Repeater {
                model: paging.pages.numbers
                PlainText {
                    required property int modelData
                    width: Theme.touch
                    height: Theme.touch
                    text: modelData
                    font: Theme.heading
                    color: Theme.accent
                    horizontalAlignment: Text.AlignHCenter
                    verticalAlignment: Text.AlignVCenter
                }
            }
            QuietButton {
                text: screen.texts.nexttext
                enabled: paging.pages.isNextButtonEnabled && !screen.mediator.busy
                onClicked: paging.pages.OnNextMouseClick()
            }
        }

        Column { // there are no files, and why
            id: empty
            readonly property int content: screen.mediator.content
            anchors.centerIn: parent
            width: Math.min(parent.width, 440)
            spacing: Theme.gap
            visible: !screen.mediator.busy && !area.hasFiles && content !== ContentLibMediator.Nothing

            Rectangle {
                width: 96
                height: 96
                radius: 48
                color: Theme.surfaceSunken
                anchors.horizontalCenter: parent.horizontalCenter
                Icon {
                    anchors.centerIn: parent
                    size: 48
                    color: Theme.inkSoft
                    name: empty.content === ContentLibMediator.Unreachable ? "cloud_off"
                        : empty.content === ContentLibMediator.NoResult ? "search" : "folder_open"
                }
            }
            PlainText {
                width: parent.width
                horizontalAlignment: Text.AlignHCenter
                wrapMode: Text.Wrap
                font: Theme.heading
                text: empty.content === ContentLibMediator.Unreachable ? screen.texts.libraryUnreachable
                    : empty.content === ContentLibMediator.NoResult ? screen.list.message : screen.texts.libraryEmpty
            }
            PrimaryButton {
                anchors.horizontalCenter: parent.horizontalCenter
                visible: empty.content === ContentLibMediator.Unreachable
                text: screen.texts.tryLabel
                skin: "BtnTryAgnSkin"
                onClicked: screen.mediator.refresh()
            }
        }
        Spinner {
            anchors.centerIn: parent
            size: 44
            running: screen.mediator.busy
            visible: running
        }
    }

    RowLayout {
        id: bar
        visible: area.hasFiles
        anchors { left: folders.right; right: parent.right; bottom: parent.bottom; margins: Theme.gap }
        spacing: 12

        PlainText {
            text: screen.list.pagingNeeded && screen.list.paging.isNextButtonEnabled && files.contentHeight > files.height
                ? screen.texts.libraryPull : ""
            opacity: truncated ? 0 : 1 // a hint in half tells nothing
            font: Theme.small
            color: Theme.inkSoft
            Layout.fillWidth: true
        }
        SecondaryButton {
            text: screen.texts.cancelLabel
            enabled: screen.mediator.canAdd
            onClicked: screen.mediator.cancel()
        }
        PrimaryButton {
            text: screen.texts.libraryAdd
            skin: "Add2VCButtonSkin"
            enabled: screen.mediator.canAdd
            onClicked: screen.mediator.add()
        }
    }
}

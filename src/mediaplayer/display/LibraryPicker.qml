import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.MediaDisplay
import Classroom.Shell
import Classroom.Skins

// The account's films and sounds, one kind at a time. A tap plays the file to the class.
Rectangle {
    id: picker

    required property ListComponent library

    color: Theme.surface
    onVisibleChanged: if (visible) list.forceActiveFocus()

    MouseArea { anchors.fill: parent }

    ColumnLayout {
        anchors.fill: parent
        spacing: 0

        Rectangle {
            Layout.fillWidth: true
            Layout.preferredHeight: Theme.bar
            color: Theme.stage

            IconButton {
                id: back
                onStage: true
                skin: "BackButtonSkin"
                text: Texts.backLabel
                anchors { left: parent.left; leftMargin: 4; verticalCenter: parent.verticalCenter }
                onClicked: picker.library.close()
            }
            PlainText {
                anchors { left: back.right; leftMargin: Theme.gapSmall; right: parent.right; verticalCenter: parent.verticalCenter }
                text: Texts.mediaLibrary
                font: Theme.heading
                color: Theme.inkOnStage
            }
        }
        PullDown {
            visible: picker.library.types.length > 0
            model: picker.library.types
            currentIndex: picker.library.types.indexOf(picker.library.selectedItem)
            Accessible.name: Texts.mediaTypes
            Layout.fillWidth: true
            Layout.maximumWidth: 320
            Layout.margins: Theme.gap
            Layout.bottomMargin: Theme.gapSmall
            onActivated: index => picker.library.chooseType(picker.library.types[index])
        }
        ListView {
            id: list
            clip: true
            model: picker.library.files
            boundsBehavior: Flickable.StopAtBounds
            keyNavigationEnabled: true
            onModelChanged: currentIndex = -1 // nothing is chosen until keys go through the list
            Layout.fillWidth: true
            Layout.fillHeight: true
            Keys.onReturnPressed: picker.library.chooseFile(currentIndex)
            Keys.onSpacePressed: picker.library.chooseFile(currentIndex)
            T.ScrollBar.vertical: ScrollMark {}

            delegate: ListRow {
                required property int index
                required property string modelData
                width: list.width
                implicitHeight: 51
                text: modelData
                icon.name: ({audio: MediaIcons.mcAudioFileIcon, video: MediaIcons.mcBigVideoIconMP,
                             flv: MediaIcons.mcBigFlvIconMP})[picker.library.fileIcon]
                highlighted: ListView.isCurrentItem && list.activeFocus
                onClicked: picker.library.chooseFile(index)
            }
        }
    }
    Spinner {
        anchors.centerIn: parent
        visible: picker.library.isAsking && picker.library.types.length === 0
        running: visible
    }
    Column {
        anchors.centerIn: parent
        width: parent.width - 2 * Theme.gapLarge
        spacing: Theme.gap
        visible: !picker.library.isAsking && picker.library.types.length === 0

        PlainText {
            width: parent.width
            text: picker.library.hasFailed ? Texts.DVMediaFileUploadErr : Texts.mediaLibraryEmpty
            color: Theme.inkSoft
            wrapMode: Text.Wrap
            horizontalAlignment: Text.AlignHCenter
        }
        PrimaryButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: picker.library.hasFailed
            text: Texts.tryLabel
            onClicked: picker.library.refresh()
        }
    }
}

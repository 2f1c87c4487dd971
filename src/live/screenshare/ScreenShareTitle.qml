import QtQuick
import QtQuick.Layouts
import Classroom.Frame
import Classroom.ScreenShare
import Classroom.Shell
import Classroom.Skins

// The title bar of the shared screen. It lies over the whole class, so a presenter can end it there.
RowLayout {
    id: bar

    required property ScreenShareWindow window

    spacing: 0

    PlainText {
        text: Texts.screenWinTitle
        font { family: Theme.family; pixelSize: 15; weight: Font.Bold }
        color: Theme.inkSoft
        Layout.fillWidth: true
    }
    TitleButton {
        visible: bar.window.canPutAway
        icon.name: "close"
        text: Texts.endSharedScreen
        onClicked: bar.window.putAway()
    }
}

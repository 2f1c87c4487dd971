import QtQuick
import QtQuick.Layouts
import Classroom.Skins
import "qrc:/"

// The controls of the players, in all their states, on the dark bar that they are drawn for.
Rectangle {
    color: Theme.stage

    component Name: PlainText {
        color: Theme.inkOnStage
        font: Theme.small
        Layout.preferredWidth: 190
    }
    component Scrubber: PlayerSlider {
        tip: "12:07"
        Layout.fillWidth: true
        Component.onCompleted: {
            skin.setSliderValue(value);
            skin.setBufferSliderValue(80);
        }
    }

    ColumnLayout {
        anchors { fill: parent; margins: Theme.gapLarge }

        SkinSheet {
            skins: ["PlayPauseButtonSkin", "MuteUnmuteButtonSkin", "ChatButtonSkin", "VideoButtonSkin",
                "ReplayButtonSkin", "MaxRestoreBttnSkin"]
            onStage: true
        }
        GridLayout {
            columns: 3
            columnSpacing: Theme.gap

            Name { text: "Past class" }
            Scrubber { value: 40; to: 100 }
            Scrubber { value: 40; to: 100; enabled: false }
            Name { text: "Film" }
            Scrubber { value: 30; to: 100; skin: SkinTable.speakerSlider }
            Scrubber { value: 30; to: 100; skin: SkinTable.speakerSlider; enabled: false }
            Name { text: "Volume" }
            Scrubber { value: 70; to: 100; skin: SkinTable.volumeSlider }
            Scrubber { value: 70; to: 100; skin: SkinTable.volumeSlider; enabled: false }
        }
        Item { Layout.fillHeight: true }
    }
}

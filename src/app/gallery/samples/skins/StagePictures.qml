import QtQuick
import Classroom.Skins
import "qrc:/"

// The buttons that stand on the dark frame of a class, and those that are blue themselves.
Rectangle {
    color: Theme.stage

    SkinSheet {
        anchors { fill: parent; margins: Theme.gapLarge; topMargin: 2 }
        skins: ["EndSessionButtonSkin", "BackButtonSkin", "MPButtonSkin", "SessionTimeSkin", "TogBttnVideoSkin",
            "TogBttnAudioSkin", "TogBttnAttendeeListSkin", "RaisehandButtonSkin", "ShowHideButtonSkin",
            "WBPointerSkin", "WBHandStopSkin", "WBFreehandSkin", "WBSelectComponentSkin", "WBDelSelectedComponentSkin"]
        onStage: true
    }
}

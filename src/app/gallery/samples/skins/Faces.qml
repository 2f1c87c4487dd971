import QtQuick
import Classroom.Skins
import "qrc:/"

// The painted faces in all their states.
Item {
    SkinSheet {
        anchors { fill: parent; margins: Theme.gapLarge }
        skins: SkinTable.skins().filter(skin => SkinTable.look(skin, SkinTable.Up).pictures.length === 0)
    }
}

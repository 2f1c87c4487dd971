import QtQuick
import Classroom.ContentLibrary
import Classroom.Samples
import Classroom.Shell
import Classroom.Skins

Rectangle {
    property var prepare: logic => { logic.tapFolders([0]); logic.library.list.tapFile(1); }

    color: Theme.stage

    SampleLibrary { id: logic }
    ContentLibUI {
        anchors { fill: parent; margins: 5 }
        mediator: logic.library
        texts: Texts
    }
    Component.onCompleted: prepare(logic)
}

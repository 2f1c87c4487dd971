import QtQuick
import Classroom.LiveClass
import Classroom.Skins

Rectangle {
    id: screen

    required property VirtualClassView component

    color: Theme.stage
}

import QtQuick
import Classroom.Frame
import Classroom.LiveClass
import Classroom.Skins

// A window that hangs open above the class. Its frame stands in it, at its corner.
HangingBox {
    required property LiteWindowBox box

    visible: box.shown
    x: box.rectangle.x
    y: box.rectangle.y
    width: box.rectangle.width
    height: box.rectangle.height
    margins: -1 // the box itself stays where it can be grasped
}

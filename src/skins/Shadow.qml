import QtQuick

// The soft shadow of the sheet that it is put into. A picture, because the software renderer knows no blur.
BorderImage {
    z: -1
    anchors { fill: parent; margins: -32; topMargin: -26; bottomMargin: -38 }
    source: "qrc:/pictures/shadow.svg"
    border { left: 48; top: 48; right: 48; bottom: 48 }
}

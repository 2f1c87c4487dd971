import QtQuick
import QtQuick.Window

// One of the pictures built into the program, by its name in IPadEmbededIcon, as large as it is made.
Item {
    property string name
    property bool mirrored: false

    Image {
        anchors.fill: parent
        source: parent.name !== "" ? "qrc:/pictures/" + parent.name + ".svg" : ""
        sourceSize: Qt.size(width * Screen.devicePixelRatio, height * Screen.devicePixelRatio)
        fillMode: Image.PreserveAspectFit
        mirror: parent.mirrored
    }
}

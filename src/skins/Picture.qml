import QtQuick

// One of the pictures built into the program, by its name in IPadEmbededIcon, as large as it is made.
Item {
    property string name
    property bool mirrored: false

    Image {
        anchors.fill: parent
        source: parent.name !== "" ? "qrc:/pictures/" + parent.name + ".svg" : ""
        sourceSize: Qt.size(width, height) // of a sharp display Qt knows by itself
        fillMode: Image.PreserveAspectFit
        mirror: parent.mirrored
    }
}

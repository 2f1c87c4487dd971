import QtQuick
import Classroom.MediaDisplay
import Classroom.Skins

Rectangle {
    color: Theme.window

    Alert {
        shown: true
        hasBothButtons: true
        message: "Do you want to take all films off the list?"
    }
}

import QtQuick
import Classroom.MediaWindow

// The shared player in its frame.
Item {
    required property MediaLayer window
}

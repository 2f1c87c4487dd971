import QtQuick
import Classroom.Skins

// A picture of the icon font by its name: "videocam", "mic_off", "send".
Text {
    property string name
    property int size: Theme.iconSize

    width: size
    height: size
    text: name
    textFormat: Text.PlainText
    font.family: Typefaces.icons
    font.pixelSize: size
    color: Theme.ink
    horizontalAlignment: Text.AlignHCenter
    verticalAlignment: Text.AlignVCenter
    Accessible.ignored: true
    // The font joins the letters of a name to one picture; of a name that it lacks, the letters stay.
    onContentWidthChanged: painted => {
        if (size > 0 && painted > 1.5 * size) // a bar without height has buttons without size
            console.warn("There is no icon", name);
    }
}

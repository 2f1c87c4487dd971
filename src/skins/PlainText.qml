import QtQuick
import Classroom.Skins

// Text that never reads markup, whoever wrote it.
Text {
    textFormat: Text.PlainText
    font: Theme.body
    color: Theme.ink
    horizontalAlignment: Text.AlignLeft // else a foreign name would stand at the other side of its list
    Accessible.role: Accessible.StaticText
    Accessible.name: text
    elide: wrapMode === Text.NoWrap ? Text.ElideRight : Text.ElideNone
    clip: width <= 0 // without any room it isn't cut short, but written over what follows
}

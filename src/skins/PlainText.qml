import QtQuick
import Classroom.Skins

// Text that never reads markup, whoever wrote it.
Text {
    textFormat: Text.PlainText
    font: Theme.body
    color: Theme.ink
    elide: wrapMode === Text.NoWrap ? Text.ElideRight : Text.ElideNone
}

import QtQuick
import Classroom.Skins

// What somebody else has written, in whatever script.
PlainText {
    property string words

    text: Typefaces.shown(words, font, Typefaces.turn)
    Accessible.name: words
}

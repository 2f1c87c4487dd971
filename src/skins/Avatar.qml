import QtQuick
import Classroom.Skins

// A person's initials on a colour that stays the same for the same name.
Rectangle {
    id: avatar

    property string name
    property int size: 40

    readonly property var colours: ["#2457C9", "#19764A", "#A03A86", "#B2450F", "#0B7285", "#6B46C1", "#8F5600", "#B0304A"]
    function colourOf(name: string): color {
        let sum = 0;
        for (const letter of name)
            sum = (sum * 31 + letter.codePointAt(0)) % 65521;
        return colours[sum % colours.length];
    }
    function initialsOf(name: string): string {
        const words = name.trim().split(/\s+/).filter(word => word !== "");
        const first = word => String.fromCodePoint(word.codePointAt(0)).toUpperCase();
        if (words.length === 0)
            return "?";
        return words.length === 1 ? first(words[0]) : first(words[0]) + first(words[words.length - 1]);
    }

    implicitWidth: size
    implicitHeight: size
    radius: size / 2
    color: colourOf(name)

    ForeignText {
        Accessible.ignored: true
        anchors.centerIn: parent
        words: avatar.initialsOf(avatar.name)
        font.family: Theme.family
        font.pixelSize: avatar.size * 0.4
        font.weight: Font.Medium
        color: Theme.inkOnAccent
    }
}

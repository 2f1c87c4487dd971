pragma Singleton
import QtQuick

// An option has one colour, wherever it shows.
QtObject {
    readonly property var colorArr: ["#E48701", "#A5BC4E", "#1B95D9", "#CACA9E", "#6693B0", "#F05E27"]

    function of(option: int): color { return colorArr[(Math.max(option, 1) - 1) % colorArr.length] }
}

pragma Singleton
import QtQuick
import Classroom.Skins

// Colours, type and measures of every view. Measures are layout units: Qt scales the whole window to the
// density of the screen, so no view multiplies anything.
QtObject {
    // Follows the language in force. The root of a window hands it to LayoutMirroring.
    property bool rightToLeft: false
    property string cutText: "Cut"
    property string copyText: "Copy"
    property string pasteText: "Paste"
    // Off where pictures are taken: everything stands at its final place at once.
    property bool animated: true

    readonly property color window: "#F3F5F9"
    readonly property color surface: "#FFFFFF"
    readonly property color surfaceSunken: "#E9EDF4"
    readonly property color line: "#D5DBE6"
    readonly property color lineStrong: "#7D879B"
    readonly property color scrim: "#8C101828"

    readonly property color ink: "#182133"
    readonly property color inkSoft: "#545F75"
    readonly property color inkFaint: "#8C95A8" // disabled only
    readonly property color inkOnAccent: "#FFFFFF"

    readonly property color accent: "#2457C9"
    readonly property color accentChrome: "#1D46A1" // tints a white face to `accent`
    readonly property color accentPressed: "#183F98"
    readonly property color accentSoft: "#E5ECFB"
    readonly property color danger: "#C12B37"
    readonly property color dangerPressed: "#951C27"
    readonly property color dangerChrome: "#9A222C" // tints a white face to `danger`
    readonly property color dangerSoft: "#FDEBEC"
    readonly property color success: "#19764A"
    readonly property color successSoft: "#E3F4EA"
    readonly property color warning: "#8F5600"
    readonly property color warningSoft: "#FFF3D9"

    readonly property color faceChrome: "#E6EEFF" // lights white faces in a cool blue once they are pressed

    // The frame around a class: top bar, window titles, tool rails.
    readonly property color stageDeep: "#11151F" // behind pictures, and behind what is written in signal colours
    readonly property color veil: "#B3111827" // beneath words that stand on a picture
    readonly property color stage: "#1B2336"
    readonly property color stageRaised: "#2A3550"
    readonly property color stageLine: "#3D4A69"
    readonly property color inkOnStage: "#F5F7FB"
    readonly property color inkOnStageSoft: "#B4BED3"
    readonly property color dangerOnStage: "#FF8A8A"

    readonly property string family: Typefaces.text
    readonly property font display: Qt.font({family: family, pixelSize: 30, weight: Font.Medium})
    readonly property font title: Qt.font({family: family, pixelSize: 22, weight: Font.Medium})
    readonly property font heading: Qt.font({family: family, pixelSize: 18, weight: Font.Medium})
    readonly property font body: Qt.font({family: family, pixelSize: 16})
    readonly property font label: Qt.font({family: family, pixelSize: 15, weight: Font.Medium})
    readonly property font small: Qt.font({family: family, pixelSize: 13})

    readonly property int gapTiny: 4
    readonly property int gapSmall: 8
    readonly property int gap: 16
    readonly property int gapLarge: 24
    readonly property int gapHuge: 40

    readonly property int radiusSmall: 6
    readonly property int radius: 10
    readonly property int radiusLarge: 16

    readonly property int touch: 48 // the least side of anything to press
    readonly property int bar: 56   // height of a top bar
    readonly property int iconSize: 24

    readonly property int quick: animated ? 120 : 0
    readonly property int calm: animated ? 240 : 0
}

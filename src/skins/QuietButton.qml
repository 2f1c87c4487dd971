import Classroom.Skins

// For what is rarely needed: it looks like a link.
ActionButton {
    fill: "transparent"
    fillPressed: Theme.accentSoft
    fillDisabled: "transparent"
    ink: Theme.accent
    horizontalPadding: 12
}

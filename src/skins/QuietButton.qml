import Classroom.Skins

// For what is rarely needed: it looks like a link.
ActionButton {
    horizontalPadding: 12
}

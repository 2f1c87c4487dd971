import Classroom.Skins

// Another way on, beside the primary one.
ActionButton {
    fill: Theme.surface
    fillPressed: Theme.accentSoft
    fillDisabled: Theme.surface
    ink: Theme.accent
    edge: Theme.lineStrong
}

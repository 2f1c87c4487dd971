import Classroom.Skins

// Ends or deletes something for good.
ActionButton {
    fill: Theme.danger
    fillPressed: Theme.dangerPressed
}

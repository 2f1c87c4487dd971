import Classroom.Skins

// The one thing that this screen is for.
ActionButton {
    face: "BtnBlueSkin"
    ink: Theme.inkOnAccent
}

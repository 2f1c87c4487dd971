import Classroom.Skins

// Another way on, beside the primary one.
ActionButton {
    face: "BtnDefaultSkin"
    chrome: Theme.surface
    inkPressed: Theme.accentPressed
    inkShadow: "#A6FFFFFF"
}

import Classroom.Skins

// Ends or deletes something for good.
ActionButton {
    face: "BttnIpadAlertSkin"
    chrome: Theme.dangerChrome
    ink: Theme.inkOnAccent
}

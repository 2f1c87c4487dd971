import Classroom.Skins

// A picture with its label: another picture while it is chosen.
BarButton {
    property string objClassUp
    property string objClassDown: objClassUp // also while chosen

    icon.name: down || checked ? objClassDown : objClassUp
}

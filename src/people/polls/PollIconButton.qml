import QtQuick
import Classroom.Skins

// A picture with its label. Each state may have a picture of its own, and most a colour of their own.
BarButton {
    id: control

    property string objClassUp
    property string objClassOver
    property string objClassDown // also while it is chosen
    property string objClassDisabled
    property color objLabelUpColor: "#000000"
    property color objLabelOverColor: "#000000"
    property color objLabelDownColor: "#000000" // and of one that can't be used
    property real fntSize: 22
    property int fntWeight: Font.Normal

    readonly property int pictured: !enabled ? SkinTable.Disabled : down || checked ? SkinTable.Down
                                  : hovered ? SkinTable.Over : SkinTable.Up

    icon.name: [objClassUp, objClassOver, objClassDown, objClassDisabled][pictured]
    ink: [objLabelUpColor, objLabelOverColor, objLabelDownColor, objLabelDownColor][pictured]
    font { family: Theme.family; pixelSize: fntSize; weight: fntWeight }
}

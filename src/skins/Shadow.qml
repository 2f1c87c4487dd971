import QtQuick

// The soft shadow of the sheet that it is put into. Made of pictures, because the software renderer knows no
// blur, and of eight, because a BorderImage slices a vector picture wrongly on fine screens.
Item {
    id: shadow

    readonly property int piece: 48

    z: -1
    anchors { fill: parent; margins: -32; topMargin: -26; bottomMargin: -38 }

    component Piece: Image {
        property string name
        source: "qrc:/pictures/" + name + ".svg"
        width: shadow.piece
        height: shadow.piece
    }

    Repeater {
        model: 2 // the left side and the right one

        Item {
            id: side
            required property int index
            readonly property bool far: index === 1
            x: far ? shadow.width - shadow.piece : 0

            Piece {
                name: "shadowCorner"
                mirror: side.far
            }
            Piece {
                name: "shadowLeft"
                mirror: side.far
                y: shadow.piece
                height: shadow.height - 2 * shadow.piece
            }
            Piece {
                name: "shadowCorner"
                mirror: side.far
                mirrorVertically: true
                y: shadow.height - shadow.piece
            }
        }
    }
    Piece {
        name: "shadowTop"
        x: shadow.piece
        width: shadow.width - 2 * shadow.piece
    }
    Piece {
        name: "shadowTop"
        mirrorVertically: true
        x: shadow.piece
        y: shadow.height - shadow.piece
        width: shadow.width - 2 * shadow.piece
    }
}

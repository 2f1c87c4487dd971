import QtQuick
import Classroom.Documents
import Classroom.Skins

// Page, zoom and rotation of a document.
Rectangle {
    id: view

    required property ButtonContainerComp bar
    required property QtObject texts
    property real room: 1000 // from side to side of the board
    readonly property bool inTwoRows: room < 400
    readonly property bool leadsToTheEnds: room >= 620 || inTwoRows

    width: rows.width + 2 * Theme.gapTiny
    height: rows.height
    radius: 6
    color: "#EFEFEF"
    border { width: 1; color: "#CFCFCF" }

    component PageButton: IconButton {
        property bool possible: true
        size: 44
        isStep: true
        enabled: view.bar.enabled && possible
    }
    component Mark: PlainText {
        height: 44
        horizontalAlignment: Text.AlignHCenter
        verticalAlignment: Text.AlignVCenter
        font: Theme.label
    }
    component Divider: Rectangle {
        width: 1
        height: 24
        anchors.verticalCenter: parent.verticalCenter
        color: "#CFCFCF"
    }

    MouseArea { anchors.fill: parent } // what is between the buttons is not the page

    Grid {
        id: rows
        x: Theme.gapTiny
        columns: view.inTwoRows ? 1 : 2
        horizontalItemAlignment: Grid.AlignHCenter

        Row {
            PageButton {
                visible: view.leadsToTheEnds
                icon.name: Theme.rightToLeft ? "last_page" : "first_page"
                text: view.texts.pageFirst
                possible: view.bar.canGoBack
                onClicked: view.bar.firstBtn()
            }
            PageButton {
                icon.name: Theme.rightToLeft ? "chevron_right" : "chevron_left"
                text: view.texts.pageBack
                possible: view.bar.canGoBack
                onClicked: view.bar.prvBtn()
            }
            Mark {
                width: Math.max(64, implicitWidth)
                text: view.bar.currentPage + " / " + view.bar.totalPages
            }
            PageButton {
                icon.name: Theme.rightToLeft ? "chevron_left" : "chevron_right"
                text: view.texts.pageNext
                possible: view.bar.canGoOn
                onClicked: view.bar.nxtBtn()
            }
            PageButton {
                visible: view.leadsToTheEnds
                icon.name: Theme.rightToLeft ? "first_page" : "last_page"
                text: view.texts.pageLast
                possible: view.bar.canGoOn
                onClicked: view.bar.lastBtn()
            }
            Divider { visible: !view.inTwoRows }
        }
        Row {
            PageButton {
                icon.name: "zoom_out"
                text: view.texts.pageSmaller
                possible: view.bar.canShrink
                onClicked: view.bar.zoomInBtn()
            }
            Mark {
                width: 48
                text: view.bar.zoomText
            }
            PageButton {
                icon.name: "zoom_in"
                text: view.texts.pageLarger
                possible: view.bar.canGrow
                onClicked: view.bar.zoomOutBtn()
            }
            PageButton {
                icon.name: "fit_screen"
                text: view.texts.pageFit
                onClicked: view.bar.fitSizeBtn()
            }
            Divider {}
            PageButton {
                icon.name: "rotate_right"
                text: view.texts.pageTurn
                possible: view.bar.canRotate
                onClicked: view.bar.rotAllBtn()
            }
        }
    }
}

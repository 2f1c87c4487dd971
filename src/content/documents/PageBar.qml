import QtQuick
import Classroom.Documents
import Classroom.Skins

// Page, zoom and rotation of a document.
Rectangle {
    id: view

    required property ButtonContainerComp bar
    required property QtObject texts
    property bool narrow: false // no room for the way to the first and the last page

    width: row.width + 2 * Theme.gapTiny
    height: 44
    radius: 6
    color: "#EFEFEF"
    border { width: 1; color: "#CFCFCF" }
    opacity: bar.enabled ? 1 : 0.75

    component PageButton: IconButton { size: 44 }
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

    Row {
        id: row
        x: Theme.gapTiny
        enabled: view.bar.enabled

        PageButton {
            visible: !view.narrow
            icon.name: "first_page"
            text: view.texts.pageFirst
            enabled: view.bar.canGoBack
            onClicked: view.bar.firstBtn()
        }
        PageButton {
            icon.name: "chevron_left"
            text: view.texts.pageBack
            enabled: view.bar.canGoBack
            onClicked: view.bar.prvBtn()
        }
        Mark {
            width: Math.max(64, implicitWidth)
            text: view.bar.currentPage + " / " + view.bar.totalPages
        }
        PageButton {
            icon.name: "chevron_right"
            text: view.texts.pageNext
            enabled: view.bar.canGoOn
            onClicked: view.bar.nxtBtn()
        }
        PageButton {
            visible: !view.narrow
            icon.name: "last_page"
            text: view.texts.pageLast
            enabled: view.bar.canGoOn
            onClicked: view.bar.lastBtn()
        }
        Divider {}
        PageButton {
            icon.name: "zoom_out"
            text: view.texts.pageSmaller
            enabled: view.bar.canShrink
            onClicked: view.bar.zoomInBtn()
        }
        Mark {
            width: 48
            text: view.bar.zoomText
        }
        PageButton {
            icon.name: "zoom_in"
            text: view.texts.pageLarger
            enabled: view.bar.canGrow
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
            enabled: view.bar.canRotate
            onClicked: view.bar.rotAllBtn()
        }
    }
}

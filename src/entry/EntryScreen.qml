import QtQuick
import QtQuick.Layouts
import QtQuick.Window
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// What the small screens before a class share: one card in the middle, a way back, and their messages on top.
PreClassScreen {
    id: screen

    property string title
    property string hint
    property int cardWidth: 440
    property bool canGoBack: false
    property bool canGoHome: false
    property bool logo: false
    default property alias content: column.data
    signal back
    signal home

    Image {
        anchors.fill: parent
        source: "qrc:/pictures/bg.svg"
        // The picture covers the screen; Qt reads none that is much larger.
        sourceSize.height: Math.min(Math.max(height, width * 3 / 4), 2880 / Screen.devicePixelRatio)
        fillMode: Image.PreserveAspectCrop
    }

    IconButton {
        visible: screen.canGoBack || screen.canGoHome
        icon.name: "home"
        skin: screen.canGoBack ? "BackButtonSkin" : ""
        text: screen.canGoBack ? Texts.backLabel : Texts.homeLabel
        onStage: true
        anchors { top: parent.top; left: parent.left; margins: Theme.gapSmall }
        onClicked: screen.canGoBack ? screen.back() : screen.home()
    }

    FreeArea { id: free }
    Flickable {
        id: scroller
        readonly property bool isTight: card.height + 2 * Theme.gap > free.height - Theme.bar // with the soft keyboard
        readonly property MsgStrip strip: screen.component.strip
        readonly property rect news: strip.form === MsgStrip.TopStrip ? strip.box(Qt.size(screen.width, screen.height))
                                                                      : Qt.rect(0, 0, 0, 0)
        readonly property Item writing: Window.activeFocusItem

        // The button stands last, unless that would hide the name of the field.
        function entry(): Item {
            let item = writing;
            while (item && !(item instanceof TextEntry))
                item = item.parent;
            return item;
        }
        function showField() {
            const top = entry()?.mapToItem(contentItem, 0, -Theme.gapSmall).y ?? contentHeight;
            contentY = isTight ? Math.max(0, Math.min(top, contentHeight - height)) : 0;
        }
        anchors.fill: free
        anchors.topMargin: isTight ? news.bottom : Theme.bar
        contentHeight: Math.max(height, card.height + 2 * Theme.gap)
        boundsBehavior: Flickable.StopAtBounds
        interactive: contentHeight > height
        onHeightChanged: showField()
        onWritingChanged: if (entry()) showField() // a button that is pressed stays where it is

        Card {
            id: card
            raised: true
            padding: Theme.gapLarge + Theme.gapSmall
            width: Math.min(screen.cardWidth, screen.width - 2 * Theme.gap)
            anchors.horizontalCenter: parent.horizontalCenter
            y: Math.max(Theme.gap, (parent.height - height) / 2 - scroller.anchors.topMargin / 2)

            contentItem: ColumnLayout {
                id: column
                spacing: Theme.gap

                Picture {
                    visible: screen.logo
                    name: "imgSmallTavloLogo"
                    Layout.preferredWidth: 200
                    Layout.preferredHeight: 56
                    Layout.alignment: Qt.AlignHCenter
                    Layout.bottomMargin: Theme.gapSmall
                }
                PlainText {
                    visible: text !== ""
                    text: screen.title
                    font: Theme.display
                    wrapMode: Text.Wrap
                    Layout.fillWidth: true
                }
                PlainText {
                    visible: text !== ""
                    text: screen.hint
                    color: Theme.inkSoft
                    horizontalAlignment: screen.logo ? Text.AlignHCenter : Text.AlignLeft
                    wrapMode: Text.Wrap
                    Layout.fillWidth: true
                    Layout.topMargin: -Theme.gapSmall
                    Layout.bottomMargin: screen.logo ? Theme.gapSmall : 0
                }
            }
        }
    }

    MsgStripView {
        anchors.fill: parent
        strip: screen.component.strip
    }
}

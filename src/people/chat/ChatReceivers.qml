import QtQuick
import QtQuick.Templates as T
import Classroom.Chat
import Classroom.Shell
import Classroom.Skins

// Whom to write to: everybody, or one of those whom this user may write to alone.
CallOutBox {
    id: box

    required property ChatContainer window
    required property Item opener
    required property Item field

    function writeOn() { // where a space would open the list again, and perhaps choose the next one
        if (keyboardWas === opener)
            keyboardWas = field;
    }

    visible: window.receiversShown
    onClosed: if (window.receiversShown) window.showReceiverList()
    width: 250
    height: Math.min(300, implicitHeight, parent.height - y)
    tip: Theme.rightToLeft ? 0.2 : 0.8

    contentItem: ListView {
        implicitHeight: contentHeight
        clip: true
        model: box.window.receiversShown ? box.window.receivers : null
        boundsBehavior: Flickable.StopAtBounds
        T.ScrollBar.vertical: ScrollMark {}

        header: ListRow {
            width: ListView.view.width
            text: Texts.chatEverybody
            leading: Component {
                Item { // as wide as the pictures of the others
                    implicitWidth: 32
                    implicitHeight: 32
                    Icon { anchors.centerIn: parent; name: "group"; color: Theme.inkSoft }
                }
            }
            Accessible.name: box.window.classUnread ? text + ", " + Texts.chatNewer : text
            divided: false
            highlighted: box.window.receiver === "-1"
            onClicked: {
                box.writeOn();
                box.window.chooseEverybody();
            }

            Badge {
                visible: box.window.classUnread
                text: "!"
            }
        }
        delegate: ListRow {
            id: person

            required property string userID
            required property string userName
            required property bool here
            required property bool unread

            width: ListView.view.width
            text: userName
            detail: here ? "" : Texts.chatGone
            Accessible.name: unread ? userName + ", " + Texts.chatUnread : userName
            divided: false
            highlighted: box.window.receiver === userID
            leading: Component { Avatar { name: person.userName; size: 32; opacity: person.here ? 1 : 0.5 } }
            onClicked: {
                box.writeOn();
                box.window.chooseReceiver(userID, userName);
            }

            Badge {
                visible: person.unread
                text: "!"
            }
        }
    }
}

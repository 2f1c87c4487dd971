import QtQuick
import QtQuick.Templates as T
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

ListView {
    id: list

    required property AttendeeNames window

    clip: true
    model: window.others
    boundsBehavior: Flickable.StopAtBounds
    T.ScrollBar.vertical: ScrollMark {}

    component Person: ListRow {
        id: person
        width: list.width
        leading: Component { Avatar { name: person.text } }
    }

    header: Person {
        text: list.window.myName
        detail: Texts.alYou
    }
    delegate: Person {
        required property var userID
        required property string userName
        required property string userType
        required property var userRaisehand
        text: userName
        detail: userType === "p" ? Texts.presenterLabel : ""

        IconButton {
            visible: userRaisehand === "1"
            icon.name: "pan_tool"
            ink: Theme.accent
            text: Texts.acknowledgeLabel
            onClicked: list.window.acknowledge(userID, userName)
        }
    }
}

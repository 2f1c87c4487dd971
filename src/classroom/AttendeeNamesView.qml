import QtQuick
import Classroom.LiveClass
import Classroom.Shell
import Classroom.Skins

ListView {
    id: list

    required property AttendeeNames window

    clip: true
    model: window.others
    boundsBehavior: Flickable.StopAtBounds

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
        required property string userName
        required property string userType
        text: userName
        detail: userType === "p" ? Texts.presenterLabel : ""
    }
}

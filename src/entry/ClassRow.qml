import QtQuick
import QtQuick.Layouts
import Classroom.Media
import Classroom.Shell
import Classroom.Skins

// A class of the list, with the one thing that the user can do with it.
Item {
    id: row

    required property int index
    required property string title
    required property string startTime
    required property string duration
    required property string picture
    required property string presenter
    required property string marker
    required property string nextTime
    required property string timeLeft
    required property bool live
    required property string registrations
    required property bool payment
    required property string recording
    required property string action
    required property bool waiting
    property QtObject photo: null // a picture of the presenter
    signal acted

    height: words.wraps ? 130 : 104

    // Dates and names come in one alphabet, words in another: each part keeps its direction, the line its order.
    function apart(part: string): string { return "\u2068" + part + "\u2069"; }
    function line(parts: var): string {
        const there = parts.filter(part => part !== "").map(apart);
        return there.length > 0 ? (Theme.rightToLeft ? "\u200F" : "") + there.join("  ·  ") : "";
    }

    component Mark: Rectangle {
        id: mark
        property alias text: words.text
        property alias ink: words.color
        property string icon
        visible: text !== ""
        radius: height / 2
        implicitWidth: content.width + 16
        implicitHeight: 22
        color: Theme.accentSoft

        Row {
            id: content
            anchors.centerIn: parent
            spacing: Theme.gapTiny

            Icon {
                name: mark.icon
                visible: name !== ""
                size: 14
                color: words.color
                anchors.verticalCenter: parent.verticalCenter
            }
            PlainText {
                id: words
                font: Theme.small
                color: Theme.accent
            }
        }
    }

    Card {
        anchors { fill: parent; topMargin: 4; bottomMargin: 4 }
        padding: Theme.gap
        verticalPadding: 12 // what three lines leave

        contentItem: RowLayout {
            spacing: Theme.gap

            Item {
                id: face
                readonly property bool hasPhoto: row.photo !== null && row.photo.size.width > 0
                visible: row.presenter !== ""
                Layout.preferredWidth: 48
                Layout.preferredHeight: 48

                Avatar {
                    name: row.presenter
                    size: 48
                    visible: !face.hasPhoto
                }
                PictureView {
                    id: photo
                    anchors.fill: parent
                    picture: row.photo
                    fillMode: PictureView.Crop
                }
                // Round like the initials: a ring in the colour of the card covers the corners.
                Rectangle {
                    anchors { fill: photo; margins: -border.width }
                    radius: width / 2
                    color: "transparent"
                    border.width: 10
                    border.color: Theme.surface
                    visible: face.hasPhoto
                }
            }
            ColumnLayout {
                id: words
                // The marks get a line of their own before they cut the title short.
                readonly property bool wraps: marks.implicitWidth > 0 &&
                    title.implicitWidth + Theme.gapSmall + marks.implicitWidth > width
                spacing: 4

                Item {
                    implicitHeight: words.wraps ? marks.y + marks.height : Math.max(title.height, marks.height)
                    Layout.fillWidth: true

                    PlainText {
                        id: title
                        text: row.title
                        font: Theme.heading
                        width: Math.min(Math.ceil(implicitWidth), parent.width)
                        anchors.left: parent.left
                    }
                    Row {
                        id: marks
                        spacing: Theme.gapSmall
                        y: words.wraps ? title.height + 4 : (title.height - height) / 2
                        anchors { left: words.wraps ? parent.left : title.right; leftMargin: words.wraps ? 0 : Theme.gapSmall }

                        Mark {
                            text: row.live ? Texts.liveNow : ""
                            color: Theme.successSoft
                            ink: Theme.success
                        }
                        Mark {
                            text: row.timeLeft
                            icon: "schedule"
                            color: Theme.surfaceSunken
                            ink: Theme.inkSoft
                        }
                        Mark { text: row.marker }
                        Mark {
                            text: row.payment ? Texts.invitationToPay : ""
                            color: Theme.warningSoft
                            ink: Theme.warning
                        }
                    }
                }
                PlainText {
                    text: row.line([row.startTime, row.duration])
                    visible: text !== ""
                    color: Theme.inkSoft
                    Layout.fillWidth: true
                }
                PlainText {
                    text: row.line([row.presenter, row.registrations,
                        row.nextTime !== "" ? Texts.nextClass.arg(apart(row.nextTime)) : "", row.recording])
                    visible: text !== ""
                    font: Theme.small
                    color: Theme.inkSoft
                    Layout.fillWidth: true
                }
            }
            ActionButton {
                readonly property var labels: ({join: Texts.joinLabel, launch: Texts.launchLabel, view: Texts.viewRecordingLabel})
                readonly property bool isNow: row.live && row.action !== "view"
                visible: row.action !== ""
                text: labels[row.action] ?? ""
                busy: row.waiting
                face: isNow ? "BtnGreenSkin" : "BttnIpadAlertSkin"
                ink: isNow ? Theme.inkOnAccent : Theme.accent
                onClicked: row.acted()
            }
        }
    }
}

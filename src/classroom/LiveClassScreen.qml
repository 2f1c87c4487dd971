import QtQuick
import Classroom.ContentLibrary
import Classroom.Frame
import Classroom.LiveClass
import Classroom.Notices
import Classroom.Session
import Classroom.Shell
import Classroom.Skins

// The live class: its door, then the classroom with the tools beside it.
Rectangle {
    id: screen

    required property VirtualClassView component
    readonly property bool running: component.state === VirtualClassView.Running && component.container !== null

    color: Theme.stage
    focus: true
    onWidthChanged: component.resize(width, height)
    onHeightChanged: component.resize(width, height)
    Component.onCompleted: component.opened()
    Keys.onBackPressed: event => event.accepted = component.backPressed()

    Loader {
        anchors.fill: parent
        active: screen.component.state !== VirtualClassView.Running
        sourceComponent: ClassDoor { component: screen.component }
    }
    Loader {
        anchors.fill: parent
        active: screen.running
        sourceComponent: classroom
    }
    Loader { // also while the class waits for its start
        anchors.fill: parent
        active: screen.component.acceptor !== null
        sourceComponent: ControlsAcceptor { acceptor: screen.component.acceptor }
    }

    Component {
        id: classroom

        Item {
            readonly property VirtualClassContainer container: screen.component.container
            readonly property ControlBar bar: screen.component.bar

            ClassroomArea {
                anchors { fill: parent; rightMargin: tools.width }
                container: parent.container
                bar: parent.bar
                quality: screen.component.quality
                clock: screen.component.clock
            }
            ToolColumn {
                id: tools
                anchors { right: parent.right; top: parent.top; bottom: parent.bottom }
                width: 40
                component: screen.component
            }
            MsgStripView {
                anchors { fill: parent; rightMargin: tools.width }
                strip: parent.container.strip
            }
            Scrim {
                shown: parent.bar.echoAdviceShown
                Keys.onBackPressed: screen.component.bar.okEchoAdvice()
                Keys.onEscapePressed: screen.component.bar.okEchoAdvice()

                AVmessages {
                    anchors.centerIn: parent
                    onOkPressed: screen.component.bar.okEchoAdvice()
                }
            }
            Repeater {
                model: parent.container.popUps
                Scrim {
                    required property ClassroomPanel modelData
                    shown: modelData.shown
                    PanelFrame {
                        modelData: parent.modelData
                        radius: Theme.radiusLarge
                        borderColor: "transparent"
                        x: (parent.width - width) / 2
                        y: (parent.height - height) / 2
                    }
                }
            }
            Scrim {
                id: shelf
                readonly property ClassLibrary content: screen.component.library
                shown: content.open

                Loader {
                    anchors { fill: parent; margins: 5 }
                    focus: true
                    active: shelf.content.library !== null
                    sourceComponent: ContentLibUI {
                        mediator: shelf.content.library
                        texts: Texts
                    }
                }
            }
            CtrlPubAlert { notices: screen.component.notices }
            Loader {
                id: extension
                readonly property SettingsPopUpMediator mediator: screen.component.extendTime
                anchors.fill: parent
                active: mediator.open
                sourceComponent: SettingsPopUp { mediator: extension.mediator }
            }
        }
    }
}

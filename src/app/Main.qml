import QtQuick
import QtQuick.Window
import Classroom.Notices
import Classroom.Shell
import Classroom.Skins

// The window: the screen that the navigator holds, and over it the notices of the whole program.
Window {
    id: window

    required property var program
    readonly property var view: program.navigator.activeView
    readonly property QtObject taps: Taps // sees them from the first one on

    readonly property var screens: ({
        AppOptionsViewMVC: "qrc:/Classroom/Entry/AppOptionsViewMVC.qml",
        LoginView: "qrc:/Classroom/Entry/LoginView.qml",
        ForgetPassView: "qrc:/Classroom/Entry/ForgetPassView.qml",
        ClassLinkView: "qrc:/Classroom/Entry/ClassLinkView.qml",
        SessionListView: "qrc:/Classroom/Entry/SessionListView.qml",
        ParmaMsgView: "qrc:/Classroom/Entry/ParmaMsgView.qml",
        VirtualClassView: "qrc:/Classroom/LiveClass/LiveClassScreen.qml",
        RecordingView: "qrc:/Classroom/Recording/RecordingScreen.qml"
    })

    width: 1024
    height: 768
    minimumWidth: 640
    minimumHeight: 480
    property int form: Window.Windowed // or on the whole screen
    visible: true
    visibility: form
    title: qsTr("Classroom")
    color: Theme.window
    LayoutMirroring.enabled: Theme.rightToLeft
    LayoutMirroring.childrenInherit: true

    Binding {
        target: Theme
        property: "rightToLeft"
        value: Texts.direction === "rtl"
    }
    Binding { target: Theme; property: "cutText"; value: Texts.editCut }
    Binding { target: Theme; property: "copyText"; value: Texts.editCopy }
    Binding { target: Theme; property: "pasteText"; value: Texts.editPaste }

    Connections { // it may lie behind other windows
        target: window.program
        function onCalled() {
            if (window.visibility === Window.Minimized)
                window.visibility = window.form;
            window.raise();
            window.requestActivate();
        }
    }

    FocusScope {
        id: everything
        anchors.fill: parent
        focus: true

        FocusScope {
            id: stage
            anchors.fill: parent
            focus: true

            property Item shown: null

            // A screen goes with its view: what it binds to is freed right after.
            function show() {
                const old = shown;
                shown = null;
                if (old)
                    old.destroy();
                const view = window.view;
                if (!view || !screens[view.id])
                    return;
                const made = Qt.createComponent(window.screens[view.id]);
                if (made.status !== Component.Ready) {
                    console.error(made.errorString());
                    return;
                }
                shown = made.createObject(stage, {component: view.component});
                shown.anchors.fill = stage;
                shown.focus = true;
                if (enabled) // else a pop-up has the keyboard, and gives it back when it goes
                    forceActiveFocus();
            }
            readonly property var screens: window.screens

            Component.onCompleted: show()
            Connections {
                target: window.program.navigator
                function onActiveViewChanged() { stage.show(); }
            }
        }

        Notificator {
            manager: window.program.notices
        }
        AlertView {
            alert: window.program.alert
            beneath: stage
        }
    }
    AppUpdateView {
        update: window.program.update
        beneath: everything
    }
    Loader {
        readonly property var tracer: window.program.tracer
        active: tracer !== null
        sourceComponent: CustomDebuggerView { tracer: window.program.tracer }
    }
}

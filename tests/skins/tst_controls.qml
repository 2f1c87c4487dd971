import QtQuick
import QtTest
import Classroom.Skins

Item {
    width: 600
    height: 500

    TestCase {
        name: "Controls"
        when: windowShown

        Component {
            id: password
            TextEntry {
                label: "Password"
                secret: true
                width: 300
            }
        }
        SignalSpy { id: spy }

        function watch(target, signalName) {
            spy.target = target;
            spy.signalName = signalName;
            spy.clear();
        }

        function test_passwordIsShownOnlyWhileTheEyeIsOpen() {
            const entry = createTemporaryObject(password, parent, {text: "secret"});
            verify(entry.field.displayText !== "secret");
            const eye = {x: entry.width - 20, y: entry.height - 20};
            mouseClick(entry, eye.x, eye.y);
            compare(entry.field.displayText, "secret");
            mouseClick(entry, eye.x, eye.y);
            verify(entry.field.displayText !== "secret");
        }

        function test_entryTellsTypingFromCode() {
            const entry = createTemporaryObject(password, parent);
            watch(entry, "edited");
            entry.text = "from code";
            compare(spy.count, 0);
            entry.forceActiveFocus();
            keyClick(Qt.Key_A);
            compare(spy.count, 1);
        }

        Component {
            id: button
            PrimaryButton { text: "Sign in" }
        }
        function test_busyButtonTakesNoPress() {
            const signIn = createTemporaryObject(button, parent);
            watch(signIn, "clicked");
            signIn.busy = true;
            mouseClick(signIn);
            compare(spy.count, 0);
            signIn.busy = false;
            mouseClick(signIn);
            compare(spy.count, 1);
        }

        Component {
            id: strip
            TabStrip { tabs: ["Live", "Past"] }
        }
        function test_tabStripAsksItsOwner() {
            const tabs = createTemporaryObject(strip, parent);
            watch(tabs, "picked");
            mouseClick(tabs, tabs.width - 20, 20);
            compare(spy.signalArguments[0][0], 1);
            compare(tabs.currentIndex, 0);
        }

        Component {
            id: dialog
            Item {
                property alias frame: frame
                property int presses: 0
                anchors.fill: parent
                MouseArea {
                    anchors.fill: parent
                    onClicked: ++parent.presses
                }
                DialogFrame {
                    id: frame
                    title: "Share"
                    shown: true
                    PlainText { text: "With whom?" }
                }
            }
        }
        function test_dialogTakesAllPresses() {
            const screen = createTemporaryObject(dialog, parent);
            watch(screen.frame, "closeRequested");
            mouseClick(screen, 5, 5);
            compare(spy.count, 0);
            screen.frame.closable = true;
            mouseClick(screen, screen.width / 2, screen.height / 2);
            compare(spy.count, 0);
            mouseClick(screen, 5, 5);
            compare(spy.count, 1);
            compare(screen.presses, 0);
            screen.frame.shown = false;
            tryCompare(screen.frame, "visible", false);
            mouseClick(screen, 5, 5);
            compare(screen.presses, 1);
        }
    }
}

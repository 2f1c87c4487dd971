import QtQuick
import QtTest
import Classroom.Skins

Item {
    width: 600
    height: 500

    TestCase {
        name: "Controls"
        when: windowShown
        readonly property QtObject taps: Taps // sees them from the first one on, as in the program

        // As the accessibility guidelines measure it: 4.5 for text, 3 for the outlines of controls.
        function contrast(a: color, b: color): real {
            const linear = part => part <= 0.04045 ? part / 12.92 : Math.pow((part + 0.055) / 1.055, 2.4);
            const light = c => 0.2126 * linear(c.r) + 0.7152 * linear(c.g) + 0.0722 * linear(c.b) + 0.05;
            return Math.max(light(a), light(b)) / Math.min(light(a), light(b));
        }
        function test_coloursCanBeToldApart_data() {
            const rows = [];
            const pairs = (inks, grounds, least) => inks.forEach(ink => grounds.forEach(
                ground => rows.push({tag: ink + " on " + ground, ink: ink, ground: ground, least: least})));
            pairs(["ink", "inkSoft", "accent", "danger"], ["window", "surface"], 4.5);
            pairs(["inkOnAccent"], ["accent", "accentPressed", "danger", "dangerPressed", "success"], 4.5);
            pairs(["inkOnStage", "inkOnStageSoft", "dangerOnStage"], ["stage", "stageRaised"], 4.5);
            pairs(["inkOnStage", "inkOnStageSoft"], ["stageDeep", "stageLine"], 4.5);
            pairs(["accent", "ink", "inkSoft"], ["accentSoft", "surfaceSunken"], 4.5);
            pairs(["danger"], ["dangerSoft"], 4.5);
            pairs(["success"], ["successSoft"], 4.5);
            pairs(["warning"], ["warningSoft"], 4.5);
            pairs(["lineStrong"], ["window", "surface"], 3);
            return rows;
        }
        function test_coloursCanBeToldApart(row) {
            const measured = contrast(Theme[row.ink], Theme[row.ground]);
            verify(measured >= row.least, measured.toFixed(2));
        }

        Component {
            id: sheet
            Item {
                property alias own: button.enabled
                property Item button: button
                IconButton { id: button; skin: "sendChatStyle" }
            }
        }
        function test_aDialogChangesNoLookBeneathIt() {
            const beneath = createTemporaryObject(sheet, parent, {own: false});
            verify(beneath.button.isOff);
            beneath.enabled = false;
            verify(beneath.button.isOff);
            beneath.own = true;
            beneath.enabled = true;
            verify(!beneath.button.isOff);
            beneath.enabled = false;
            verify(!beneath.button.isOff);
            beneath.own = false;
            beneath.enabled = true;
            verify(beneath.button.isOff);
        }

        Component {
            id: labelled
            Rectangle {
                width: 200
                height: 80
                color: Theme.surface
                property string kind
                property alias button: loader.item
                Loader {
                    id: loader
                    anchors.centerIn: parent
                    source: "qrc:/Classroom/Skins/" + parent.kind + ".qml"
                }
            }
        }
        function test_labelsCanBeReadOnTheirFaces_data() {
            const rows = [];
            for (const kind of ["PrimaryButton", "SecondaryButton", "QuietButton", "DangerButton", "BarButton"])
                for (const down of [false, true])
                    rows.push({tag: kind + (down ? " pressed" : ""), kind: kind, down: down});
            rows.push({tag: "BarButton chosen", kind: "BarButton", down: false, checked: true});
            rows.push({tag: "green", kind: "PrimaryButton", down: false, face: "BtnGreenSkin"});
            rows.push({tag: "green pressed", kind: "PrimaryButton", down: true, face: "BtnGreenSkin"});
            return rows;
        }
        function test_labelsCanBeReadOnTheirFaces(row) {
            const sheet = createTemporaryObject(labelled, parent, {kind: row.kind});
            const button = sheet.button;
            button.text = "Join";
            button.down = row.down;
            button.checked = row.checked ?? false;
            if (row.face)
                button.face = row.face;
            const ink = row.down ? button.inkPressed ?? button.ink : button.ink;
            const picture = grabImage(sheet);
            for (const at of [0.35, 0.5, 0.65]) { // as high as the letters stand
                const measured = contrast(ink, picture.pixel(button.x + sheet.width / 2 - button.width / 2 + 12,
                                                             sheet.height / 2 + (at - 0.5) * button.height));
                verify(measured >= 4.5, measured.toFixed(2));
            }
        }

        Component {
            id: face
            Rectangle {
                property alias face: painted
                width: 60
                height: 40
                color: "#FF0000"
                LayeredFace {
                    id: painted
                    anchors.fill: parent
                    cornerRadius: 12
                }
            }
        }
        function test_barIsRoundAtItsEndsOnly_data() {
            return [
                {tag: "first", skin: "FirstBtnBarSkin", mirrored: false, left: true, right: false},
                {tag: "middle", skin: "MiddleBtnBarSkin", mirrored: false, left: false, right: false},
                {tag: "last", skin: "LastBtnSkin", mirrored: false, left: false, right: true},
                {tag: "first from right to left", skin: "FirstBtnBarSkin", mirrored: true, left: false, right: true},
                {tag: "button", skin: "BtnBlueSkin", mirrored: false, left: true, right: true}
            ];
        }
        function test_barIsRoundAtItsEndsOnly(row) {
            const sheet = createTemporaryObject(face, parent);
            sheet.face.skin = row.skin;
            sheet.face.mirrored = row.mirrored;
            const picture = grabImage(sheet);
            for (const y of [2, 37]) {
                compare(Qt.colorEqual(picture.pixel(2, y), "#FF0000"), row.left);
                compare(Qt.colorEqual(picture.pixel(57, y), "#FF0000"), row.right);
            }
        }

        Component {
            id: callOut
            CallOut { contentItem: PlainText { text: "Tabs" } }
        }
        function test_arrowOfACallOutHasTheStrongerBorder() {
            const box = createTemporaryObject(callOut, parent, {calloutBorderThickness: 1, calloutBorderColor: "#FF0000"});
            const arrow = Array.from(box.background.children).find(child => child.arrowBorderThickness !== undefined);
            compare(arrow.arrowBorderThickness, 3);
            verify(Qt.colorEqual(arrow.arrowBorderColor, "#FF0000"));
        }

        Component {
            id: password
            TextEntry {
                label: "Password"
                secret: true
                width: 300
            }
        }
        Component {
            id: signalSpy
            SignalSpy {}
        }
        function watch(target, signalName) {
            return createTemporaryObject(signalSpy, parent, {target: target, signalName: signalName});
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
            const spy = watch(entry, "edited");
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
            const spy = watch(signIn, "clicked");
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
            const spy = watch(tabs, "picked");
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
        function test_dialogTakesNoFingerThatWasOnItsWay() {
            const screen = createTemporaryObject(dialog, parent);
            const spy = watch(screen.frame, "closeRequested");
            screen.frame.closable = true;
            tapAt(screen, 5, 5);
            compare(spy.count, 0);
            const settling = Array.from(screen.frame.children).find(child => child.appeared !== undefined);
            tryVerify(() => !settling.visible);
            tapAt(screen, 500, 5);
            compare(spy.count, 1);
            compare(screen.presses, 0);
        }
        function test_dialogTakesAllPresses() {
            const screen = createTemporaryObject(dialog, parent);
            const spy = watch(screen.frame, "closeRequested");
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

        Component {
            id: desk
            Item {
                id: sheet
                property bool isOpen: false
                property int presses: 0
                property alias opener: opener
                property alias entry: entry
                property alias list: list
                anchors.fill: parent

                MouseArea {
                    anchors.fill: parent
                    onClicked: ++sheet.presses
                }
                IconButton {
                    id: opener
                    x: 20
                    text: "Tabs"
                    onClicked: sheet.isOpen = !sheet.isOpen
                }
                TextEntry {
                    id: entry
                    y: 300
                    text: "https://class.example/old two"
                }
                CallOutBox {
                    id: list
                    visible: sheet.isOpen
                    onClosed: sheet.isOpen = false
                    x: 200
                    y: 100
                    contentItem: Item { implicitWidth: 100; implicitHeight: 100 }
                }
            }
        }
        // What a finger does comes as touches, not as a mouse. From the first one on Qt takes the mouse of these tests for
        // the glass: what needs a mouse comes before, in the order of the names.
        function tapAt(item, x, y) {
            touchEvent(item).press(0, item, x, y).commit();
            touchEvent(item).release(0, item, x, y).commit();
        }
        function test_pressBesideAListClosesItAndCounts_data() {
            return [
                {tag: "mouse", tap: (item, x, y) => mouseClick(item, x, y)},
                {tag: "finger", tap: (item, x, y) => tapAt(item, x, y)}
            ];
        }
        function test_pressBesideAListClosesItAndCounts(row) {
            const sheet = createTemporaryObject(desk, parent);
            const middle = sheet.opener.width / 2;
            row.tap(sheet.opener, middle, middle);
            verify(sheet.list.opened);
            row.tap(sheet, 250, 150);
            verify(sheet.list.opened);
            compare(sheet.presses, 0);
            row.tap(sheet, 500, 200);
            verify(!sheet.list.opened);
            compare(sheet.presses, 1);

            row.tap(sheet.opener, middle, middle);
            verify(sheet.list.opened);
            row.tap(sheet.entry.field, 50, 20);
            verify(!sheet.list.opened);
            verify(sheet.entry.field.activeFocus);
        }
        function test_aListIsClosedByTheButtonThatOpenedIt() {
            const sheet = createTemporaryObject(desk, parent);
            mouseClick(sheet.opener);
            mouseClick(sheet.opener);
            tryVerify(() => !sheet.list.opened && !sheet.isOpen);
            mouseClick(sheet.opener);
            wait(0);
            verify(sheet.list.opened);
        }

        function labels(item) {
            const all = Array.from(item.children).filter(child => child.visible);
            return all.map(child => child.text).filter(text => text !== undefined);
        }
        function hold(item, x, y) {
            fingers.setPatience(1);
            mousePress(item, x, y);
            tryVerify(() => Hanging.box !== null);
            fingers.setPatience(3600000);
            tryVerify(() => !isPolishScheduled(Hanging.box.contentItem)); // until then its choices lie on one another
            mouseRelease(item, x, y);
        }
        function test_heldFieldOffersToCutCopyAndPaste() {
            const sheet = createTemporaryObject(desk, parent);
            const field = sheet.entry.field;
            hold(field, 60, 20);
            const choices = Hanging.box.contentItem;
            verify(field.activeFocus);
            compare(field.selectedText, "https://class.example/old");
            compare(labels(choices).slice(0, 2), ["Cut", "Copy"]);
            mouseClick(choices.children[0]);
            verify(!Hanging.box);
            compare(field.text, " two");

            sheet.entry.text = "";
            hold(field, 60, 20);
            compare(labels(choices), ["Paste"]);
            mouseClick(choices.children[2]);
            compare(field.text, "https://class.example/old");
            verify(field.activeFocus);
        }
        function test_wordThatADoubleTapSelectsCanBeCopied() {
            const sheet = createTemporaryObject(desk, parent);
            sheet.entry.text = "seven seven seven seven seven seven";
            for (let i = 0; i < 2; ++i)
                tapAt(sheet.entry.field, 200, 20);
            compare(sheet.entry.field.selectedText, "seven");
            compare(labels(Hanging.box.contentItem).slice(0, 2), ["Cut", "Copy"]);
        }
        function test_aControlHearsOfTheReleaseBeforeAnythingMoves() {
            const sheet = createTemporaryObject(desk, parent);
            let wasDown = false;
            sheet.opener.clicked.connect(() => wasDown = Taps.isDown);
            mouseClick(sheet.opener);
            verify(wasDown);
            tryVerify(() => !Taps.isDown);
        }
        function test_aMouseLearnsTheNameOfWhatItMovesTo() {
            const sheet = createTemporaryObject(desk, parent);
            const tip = () => Array.from(sheet.opener.children).find(child => child.isAsked !== undefined).item;
            sheet.opener.hoverEnabled = true; // as on every system that has a mouse
            mouseMove(sheet, 400, 400);
            mouseMove(sheet.opener, 20, 20);
            verify(tip());
            sheet.opener.visible = false;
            mouseClick(sheet, 40, 20); // on what lies above it
            sheet.opener.visible = true;
            mouseMove(sheet.opener, 21, 20);
            verify(sheet.opener.hovered);
            verify(!tip());
        }
    }
}

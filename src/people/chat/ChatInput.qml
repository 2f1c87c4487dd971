import QtQuick
import QtQuick.Layouts
import QtQuick.Templates as T
import Classroom.Chat
import Classroom.Shell
import Classroom.Skins

// Where this user writes. Enter sends, with Shift or Ctrl it begins a line.
Rectangle {
    id: input

    required property ChatContainer window
    readonly property bool open: !window.closed
    readonly property bool writes: area.activeFocus
    readonly property Item field: area
    readonly property string invitation: window.receiver === "-1" ? Texts.chatInputAll
                                                                 : Texts.chatInput + " " + window.receiverName

    function send() {
        Qt.inputMethod.commit(); // the last word is still the keyboard's
        window.sendText();
    }

    implicitHeight: row.implicitHeight + 2 * Theme.gapSmall
    color: Theme.surface

    Rectangle {
        width: parent.width
        height: 1
        color: Theme.line
    }
    RowLayout {
        id: row
        anchors { fill: parent; margins: Theme.gapSmall }
        spacing: Theme.gapTiny

        Rectangle {
            radius: Theme.radius
            color: input.open ? Theme.surface : Theme.surfaceSunken
            border { width: area.activeFocus ? 2 : 1; color: area.activeFocus ? Theme.accent : Theme.lineStrong }
            implicitHeight: Math.max(45, prompt.visible && !input.open ? prompt.implicitHeight + 12 : 0)
            Layout.fillWidth: true

            PlainText {
                id: prompt
                Accessible.ignored: input.open
                anchors { fill: parent; leftMargin: 12; rightMargin: 12 }
                visible: area.text === "" && area.preeditText === ""
                text: input.open ? input.invitation : Texts.CHdisabledByPresenter
                font { family: Theme.family; pixelSize: 14 }
                color: Theme.inkSoft
                wrapMode: input.open ? Text.NoWrap : Text.Wrap
                verticalAlignment: Text.AlignVCenter
            }
            Flickable {
                anchors { fill: parent; margins: 2 }
                clip: true
                boundsBehavior: Flickable.StopAtBounds

                T.TextArea.flickable: T.TextArea {
                    id: area
                    textFormat: TextEdit.PlainText
                    enabled: input.open
                    leftPadding: 10
                    rightPadding: 10
                    verticalAlignment: TextEdit.AlignVCenter // two lines have room
                    font { family: Theme.family; pixelSize: 15 }
                    color: Theme.ink
                    selectionColor: Theme.accent
                    selectedTextColor: Theme.inkOnAccent
                    wrapMode: TextEdit.Wrap
                    selectByMouse: true
                    EnterKey.type: Qt.EnterKeySend
                    Accessible.name: input.invitation

                    Component.onCompleted: text = input.window.draft
                    onTextChanged: input.window.draft = text
                    property bool interrupted: false // while a list or a question has the keyboard, and will give it back
                    function goOn() { interrupted = false }
                    onActiveFocusChanged: {
                        if (!activeFocus || !interrupted)
                            return;
                        if (focusReason === Qt.OtherFocusReason)
                            focus = false; // the words would be for others now
                        Qt.callLater(goOn); // it may be given back twice
                    }

                    Keys.onReturnPressed: event => send(event)
                    Keys.onEnterPressed: event => send(event)

                    function send(event: KeyEvent) {
                        event.accepted = !(event.modifiers & (Qt.ShiftModifier | Qt.ControlModifier));
                        if (event.accepted)
                            input.send();
                    }
                    EditCallOut { entry: area }
                    Connections { // it was sent, shortened, or belongs to somebody else
                        target: input.window
                        function onReceiverChanges() { Qt.inputMethod.commit() }
                        function onWriterInterrupted() {
                            area.interrupted = !area.activeFocus;
                            area.focus = false;
                        }
                        function onDraftChanged() {
                            if (area.text === input.window.draft)
                                return;
                            const place = area.cursorPosition;
                            area.text = input.window.draft;
                            area.cursorPosition = Math.min(place, area.length);
                        }
                    }
                }
            }
        }
        IconButton {
            visible: input.open
            enabled: input.window.canSend || area.preeditText !== ""
            size: 45
            skin: "sendChatStyle"
            text: Texts.chatSend
            focusPolicy: Qt.TabFocus // the keyboard on the screen stays
            onClicked: input.send()
        }
    }
}

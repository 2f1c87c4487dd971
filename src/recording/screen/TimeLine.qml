import QtQuick
import Classroom.Recording
import Classroom.Shell
import Classroom.Skins

// Where the recording stands. It jumps when the thumb is let go.
PlayerSlider {
    id: line

    required property Recording recording

    // A finger never hits the middle of the thumb: touching it alone is no wish to go there.
    property real touchedAt: 0
    property bool dragged: false
    property real wanted: 0 // the value follows the recording again as soon as the thumb is let go
    property bool onThumb: false

    function timeAt(x) {
        const share = Math.max(0, Math.min(1, (x - leftPadding - handle.width / 2) / (availableWidth - handle.width)));
        return (mirrored ? 1 - share : share) * to;
    }

    function step(direction) {
        const time = recording.currentTime + direction * 5000;
        recording.changeSliderValueHandler(Math.max(0, Math.min(to, time)));
    }

    to: Math.max(1, recording.recordingDuration)
    Keys.onLeftPressed: step(mirrored ? 1 : -1)
    Keys.onRightPressed: step(mirrored ? -1 : 1)
    Accessible.name: Texts.recTimeLine
    Binding on value {
        when: !line.pressed
        value: line.recording.currentTime
        restoreMode: Binding.RestoreNone
    }
    onPressedChanged: {
        if (!pressed) {
            recording.thumbReleaseHandler(wanted);
        } else {
            wanted = recording.currentTime;
            onThumb = touchedAt >= handle.x && touchedAt <= handle.x + handle.width;
            recording.thumbPressHandler();
        }
    }
    onMoved: {
        if (dragged || !onThumb)
            wanted = value;
    }

    PointHandler {
        onActiveChanged: {
            if (!active)
                return;
            line.touchedAt = point.position.x;
            line.dragged = false;
        }
        onPointChanged: if (active && Math.abs(point.position.x - line.touchedAt) > 4) line.dragged = true
    }
    HoverHandler {
        id: pointer
        acceptedDevices: PointerDevice.Mouse // a finger has gone when it lets go
    }

    Item { // the tips stand above the bar
        x: line.pressed ? line.handle.x + line.handle.width / 2 : pointer.point.position.x

        Tip {
            id: time
            visible: line.pressed || pointer.hovered && line.enabled
            delay: 0
            text: line.recording.getTimeString((line.pressed ? line.value : line.timeAt(pointer.point.position.x)) / 1000)
        }
        Tip {
            y: time.y - height - Theme.gapTiny
            visible: line.recording.seeking
            delay: 0
            text: Texts.recSeeking
        }
    }
}

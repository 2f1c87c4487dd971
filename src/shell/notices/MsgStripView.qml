import QtQuick
import Classroom.Notices

// Shows a screen's messages: lay it over the whole screen, above its content.
Item {
    id: view

    required property MsgStrip strip

    readonly property var forms: ({
        [MsgStrip.TopStrip]: topStrip,
        [MsgStrip.Timed]: timedMessage,
        [MsgStrip.Heading]: headingBox,
        [MsgStrip.Information]: informationBox
    })

    Component { id: topStrip; TopStrip { strip: view.strip } }
    Component { id: timedMessage; TimedMessage { strip: view.strip } }
    Component { id: headingBox; HeadingBox { strip: view.strip } }
    Component { id: informationBox; InformationBox { strip: view.strip } }

    Loader {
        anchors.fill: parent
        sourceComponent: view.forms[view.strip.form] ?? null
    }
}

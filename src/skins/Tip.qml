import QtQuick
import QtQuick.Templates as T
import Classroom.Skins

// The name of what the pointer rests on.
T.ToolTip {
    id: tip

    property bool isBelow: false // at the upper edge there is no room above
    onAboutToShow: isBelow = parent.mapToItem(null, 0, -height - 6).y < 0

    x: (parent.width - width) / 2
    y: isBelow ? parent.height + 6 : -height - 6
    implicitWidth: contentItem.implicitWidth + leftPadding + rightPadding
    implicitHeight: contentItem.implicitHeight + topPadding + bottomPadding
    margins: Theme.gapTiny
    horizontalPadding: 10
    verticalPadding: 6
    delay: 600

    contentItem: PlainText {
        text: tip.text
        font: Theme.small
        color: Theme.inkOnStage
    }
    background: Rectangle {
        radius: Theme.radiusSmall
        color: Theme.stageRaised
    }
}

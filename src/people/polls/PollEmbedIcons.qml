pragma Singleton
import QtQuick

// The pictures of polls, by their names in the icon font.
QtObject {
    readonly property string clsCloseBtn: "close"
    readonly property string mc_pollThanks: "check"
    readonly property string mc_poll: "poll"
    readonly property string mc_pollAddOption: "add_circle_outline"
    readonly property string mc_pollBarChartBtn: "insert_chart_outlined"
    readonly property string mc_pollBarChartSelectedBtn: "insert_chart"
    readonly property string mc_pollPieChartBtn: "pie_chart_outlined"
    readonly property string mc_pollPieChartSelectedBtn: "pie_chart"
    readonly property string mc_pollListChartBtn: "people_outline"
    readonly property string mc_pollListChartSelectedBtn: "people"
}

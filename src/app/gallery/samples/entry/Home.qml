import QtQuick
import Classroom.Entry
import Classroom.Samples

AppOptionsViewMVC {
    component: QtObject {
        property bool offersSocial: true
        property bool socialBusy: false
        function comeBack() {}
        property SampleStrip strip: SampleStrip {}
    }
}

import QtQuick
import Classroom.Notices
import Classroom.Samples
import Classroom.Shell

Grid {
    columns: 2

    component Question: Item {
        id: tile
        property string text
        property string second
        property string form
        property bool classIsOn: true
        width: 512
        height: 256
        AlertView {
            alert: SampleAlert {
                classIsOn: tile.classIsOn
                Component.onCompleted: ask(tile.text, tile.form, tile.second)
            }
        }
    }

    Question { form: "SessionEnd"; text: Texts.DVThisClsOverMsg }
    Question { form: "vcExitSession"; text: Texts.DVExitCls }
    Question { form: "vcEndSession"; text: Texts.DVAskMe }
    Question { form: "vcEndSession"; text: Texts.DVAskMe; classIsOn: false }
    Question { form: "automaticSignOut"; text: Texts.DVSignOutMsg }
    Question { text: Texts.DVSomeErr; second: Texts.DVInternetDisConnected }
}

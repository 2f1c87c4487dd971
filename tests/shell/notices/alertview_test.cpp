/*
 * Loads the alert's QML view over a small screen and sends it real mouse and key events through a
 * window. The screen counts the presses that get through and holds a text field, so the test can
 * see both that an open alert keeps input to itself and that the field has its focus back
 * afterwards. Alert, window and scene live through the whole test, and the steps build on the
 * count left by earlier ones.
 */
#include "shell/notices/alert.h"
#include "skins/typefaces.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct OpenClass : AlertSession
{
    bool isKnown() const override { return true; }
    bool canEnd() const override { return true; }
    void setIsAlertOpen(bool) override {}
    void writeLogs(const QString&, bool) override {}
};

// A screen that counts the presses that reach it, with the alert's view over it.
constexpr auto screen = R"(
    import QtQuick
    import Classroom.Notices
    import Classroom.Skins
    Item {
        id: screen
        Component.onCompleted: Theme.animated = false // an alert takes presses from the first moment
        required property IpadAlert alert
        property alias field: field
        property int presses: 0
        width: 800
        height: 600
        FocusScope {
            id: stage
            focus: true
            TextInput {
                id: field
                focus: true
            }
        }
        MouseArea {
            anchors.fill: parent
            onClicked: ++parent.presses
        }
        AlertView {
            alert: screen.alert
            beneath: stage
        }
    })";

} // namespace

TEST(AlertView, takesAllInputUntilItIsAnswered)
{
    Typefaces::load();
    ManualScheduler time;
    EventTarget dispatcher;
    OpenClass session;
    IpadAlert alert(time, dispatcher, session, [](const QString& key) { return key; });

    QQmlEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    QQmlComponent component(&engine);
    component.setData(screen, {});
    QQuickView window(&engine, nullptr);
    // Initial properties are needed because a QML object with an unset required property is not
    // created. The root is declared after the alert and the window, so it is destroyed before
    // them.
    std::unique_ptr<QObject> root(
        component.createWithInitialProperties({{u"alert"_s, QVariant::fromValue(&alert)}}));
    ASSERT_TRUE(root) << qPrintable(component.errorString());
    auto* item = qobject_cast<QQuickItem*>(root.get());
    item->setParentItem(window.contentItem());
    window.resize(800, 600);
    window.show();
    window.requestActivate();
    // An item has active focus only in an active window, so the focus checks below depend on this
    // wait.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    auto* field = root->property("field").value<QQuickItem*>();
    const auto presses = [&] { return root->property("presses").toInt(); };
    const auto press = [&](QPoint place) { QTest::mouseClick(&window, Qt::LeftButton, {}, place); };

    const QPoint beside(20, 20);
    // Fixed points that fit this window of 800 by 600, just below its middle at (400, 300).
    const QPoint yes(488, 320), no(380, 320); // beside each other under the message

    alert.show(u"Leave?"_s, {}, u"vcExitSession"_s);
    press(beside);
    EXPECT_TRUE(alert.isOpen());
    EXPECT_FALSE(field->hasActiveFocus());
    press(no);
    EXPECT_FALSE(alert.isOpen());
    EXPECT_TRUE(field->hasActiveFocus());
    // Neither the press beside the alert nor the one on its button may have reached the screen.
    // The same spot counts as soon as the alert is closed.
    EXPECT_EQ(presses(), 0);
    press(beside);
    EXPECT_EQ(presses(), 1);

    Lifetime life;
    int left = 0;
    dispatcher.on<ExitSessionAnswer>(life, [&] { ++left; });
    alert.show(u"Leave?"_s, {}, u"vcExitSession"_s);
    press(yes);
    EXPECT_EQ(left, 1);

    // This form closes on a press outside, so the view has to swallow that press as well as pass
    // it to the alert. The count stays at 1.
    alert.show(u"Leave, or end?"_s, {}, u"vcEndSession"_s);
    press(beside);
    EXPECT_FALSE(alert.isOpen());
    EXPECT_EQ(presses(), 1) << "the press that closes the alert is not one for the screen";

    alert.show(u"Leave, or end?"_s, {}, u"vcEndSession"_s);
    // Escape closes this form just as a press outside does.
    QTest::keyClick(&window, Qt::Key_Escape);
    EXPECT_FALSE(alert.isOpen());
}

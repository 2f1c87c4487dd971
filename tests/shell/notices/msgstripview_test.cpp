/*
 * Gives a MsgStrip far more text than usual, loads its view into a window and checks that the
 * button can still be reached. A real click in the middle of the button has to come back as the
 * strip's tryPressed signal.
 */
#include "shell/notices/msgstrip.h"
#include "skins/typefaces.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Searches depth first for an item with a clicked() signal, so the view needs no name for its
// button. Gives null if there is none.
QQuickItem* findButton(QQuickItem* item)
{
    if (item->metaObject()->indexOfSignal("clicked()") >= 0)
        return item;
    for (QQuickItem* child : item->childItems()) {
        if (auto* found = findButton(child))
            return found;
    }
    return nullptr;
}

} // namespace

TEST(MsgStripView, keepsItsButtonOnTheScreenUnderLongTexts)
{
    Typefaces::load();
    ManualScheduler time;
    MsgStrip strip(time, 160);
    // The heading is 5 times 25 characters long, the text 40 times 18, or 720.
    strip.showInfoMsgWithHeading(u"A class with a long name "_s.repeated(5),
                                 u"Bring your books. "_s.repeated(40));

    QQmlEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    QQmlComponent component(&engine);
    component.setData("import Classroom.Notices; MsgStripView { width: 1024; height: 768 }", {});
    QQuickView window(&engine, nullptr);
    const std::unique_ptr<QObject> root(
        component.createWithInitialProperties({{u"strip"_s, QVariant::fromValue(&strip)}}));
    ASSERT_TRUE(root) << qPrintable(component.errorString());
    qobject_cast<QQuickItem*>(root.get())->setParentItem(window.contentItem());
    window.resize(1024, 768);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));

    int tries = 0;
    QObject::connect(&strip, &MsgStrip::tryPressed, &strip, [&] { ++tries; });
    const QQuickItem* button = findButton(window.contentItem());
    ASSERT_TRUE(button);
    const QPointF middle = button->mapToScene({button->width() / 2, button->height() / 2});
    // The middle has to lie above 744, clear of the lower edge, for the click to land.
    EXPECT_LT(middle.y(), 768 - 24);
    QTest::mouseClick(&window, Qt::LeftButton, {}, middle.toPoint());
    EXPECT_EQ(tries, 1);
}

#include "recording/chat/chatcontainer.h"
#include "recording/documents/session.h"
#include "skins/typefaces.h"

#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <QTest>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// A window with nothing but the chat of a past class.
struct Pane
{
    explicit Pane(int lines)
    {
        qputenv("QML_NO_TOUCH_COMPRESSION", "1"); // or a finger's way depends on when the window is painted
        Typefaces::load();
        const auto root = XmlNode::read(
            "<r><t>" +
            QByteArray("<s s='chat' t='1'>&lt;p&gt;a line of the chat&lt;/p&gt;</s>").repeated(lines) +
            "</t></r>");
        session = Session::read(*root);
        chat.open(session.tabs.front());
        for (const EventRecord& record : session.tabs.front().records)
            chat.apply(record);
        chat.show(Time(1));

        engine.addImportPath(u"qrc:/"_s);
        QQmlComponent component(&engine);
        component.setData("import Classroom.Recording.Chat; ChatPane { width: 280; height: 400 }", {});
        made.reset(component.createWithInitialProperties({{u"chat"_s, QVariant::fromValue(&chat)}}));
        EXPECT_TRUE(made) << qPrintable(component.errorString());
        item = qobject_cast<QQuickItem*>(made.get());
        item->setParentItem(window.contentItem());
        window.resize(280, 400);
        window.show();
        EXPECT_TRUE(QTest::qWaitForWindowExposed(&window));
        QCoreApplication::processEvents();
    }
    int lineAt(double height) const // from the top; the newest is 0
    {
        int line = -1;
        QMetaObject::invokeMethod(item, "indexAt", Q_RETURN_ARG(int, line), Q_ARG(qreal, 50),
                                  Q_ARG(qreal, item->property("contentY").toDouble() + height));
        return line;
    }
    void drag(QPoint from, int down)
    {
        const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
        QTest::touchEvent(&window, screen.get()).press(0, from);
        for (int tenth = 1; tenth <= 10; ++tenth)
            QTest::touchEvent(&window, screen.get()).move(0, from + QPoint(0, down * tenth / 10));
        QTest::touchEvent(&window, screen.get()).release(0, from + QPoint(0, down));
        QMetaObject::invokeMethod(item, "cancelFlick");
    }
    void readFurtherUp() { drag({50, 130}, 200); }
    void hear() // one line more
    {
        chat.apply(session.tabs.front().records.front());
        chat.show(Time(2));
        QMetaObject::invokeMethod(item, "forceLayout");
        QCoreApplication::processEvents();
    }

    Session session;
    const ChatContainer::Documents documents;
    ChatContainer chat{documents, {}};
    QQmlEngine engine;
    QQuickView window{&engine, nullptr};
    std::unique_ptr<QObject> made;
    QQuickItem* item = nullptr;
};

} // namespace

TEST(ChatPane, showsTheLinesBeforeOnceTheyAreAskedFor)
{
    Pane pane(250);
    QMetaObject::invokeMethod(pane.item, "positionViewAtEnd"); // this list ends at its top
    QCoreApplication::processEvents();
    ASSERT_EQ(pane.item->property("count").toInt(), 100);
    QTest::mouseClick(&pane.window, Qt::LeftButton, {}, {140, 30});
    QCoreApplication::processEvents();
    ASSERT_EQ(pane.item->property("count").toInt(), 200);
    EXPECT_EQ(pane.lineAt(385), 99) << "the last one that was read";
    EXPECT_GT(pane.lineAt(20), 103);
}

// Lines can be selected with a mouse. A finger has to get past them all the same.
TEST(ChatPane, showsItsNewestLineUntilAFingerScrolls)
{
    Pane chat(60);
    QQuickItem* const pane = chat.item;

    pane->setHeight(300); // its window has become smaller
    QCoreApplication::processEvents();
    EXPECT_TRUE(pane->property("atYEnd").toBool());

    const double before = pane->property("contentY").toDouble();
    chat.readFurtherUp();
    EXPECT_LT(pane->property("contentY").toDouble(), before - 50);
}

TEST(ChatPane, goesOnWithTheClassUntilSomebodyReadsFurtherUp)
{
    Pane pane(60);
    pane.hear();
    EXPECT_TRUE(pane.item->property("atYEnd").toBool());
    pane.readFurtherUp();
    const int read = pane.lineAt(200);
    ASSERT_GT(read, 0);
    pane.hear();
    EXPECT_EQ(pane.lineAt(200), read + 1) << "the same line as before";
}

TEST(ChatPane, staysWhereItsScrollBarWasPulledTo)
{
    Pane pane(60);
    pane.drag({275, 390}, -200);
    const int read = pane.lineAt(200);
    ASSERT_GT(read, 10);
    pane.hear();
    EXPECT_EQ(pane.lineAt(200), read + 1);
    pane.drag({275, 190}, 250); // past its end
    pane.hear();
    EXPECT_TRUE(pane.item->property("atYEnd").toBool());
}

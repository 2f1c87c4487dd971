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

// Lines can be selected with a mouse. A finger has to get past them all the same.
TEST(ChatPane, showsItsNewestLineUntilAFingerScrolls)
{
    Typefaces::load();
    const auto root = XmlNode::read(
        "<r><t>" + QByteArray("<s s='chat' t='1'>&lt;p&gt;a line of the chat&lt;/p&gt;</s>").repeated(60) +
        "</t></r>");
    ASSERT_TRUE(root);
    const Session session = Session::read(*root);
    const ChatContainer::Documents documents;
    ChatContainer chat(documents, {});
    chat.open(session.tabs.front());
    for (const EventRecord& record : session.tabs.front().records)
        chat.apply(record);
    chat.show(Time(1));

    QQmlEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    QQmlComponent component(&engine);
    component.setData("import Classroom.Recording.Chat; ChatPane { width: 280; height: 400 }", {});
    QQuickView window(&engine, nullptr);
    const std::unique_ptr<QObject> made(
        component.createWithInitialProperties({{u"chat"_s, QVariant::fromValue(&chat)}}));
    ASSERT_TRUE(made) << qPrintable(component.errorString());
    auto* const pane = qobject_cast<QQuickItem*>(made.get());
    pane->setParentItem(window.contentItem());
    window.resize(280, 400);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    QCoreApplication::processEvents();

    pane->setHeight(300); // its window has become smaller
    QCoreApplication::processEvents();
    EXPECT_TRUE(pane->property("atYEnd").toBool());

    const double before = pane->property("contentY").toDouble();
    const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
    const int onALine = 130;
    QTest::touchEvent(&window, screen.get()).press(0, {50, onALine});
    for (int way = 10; way <= 200; way += 10)
        QTest::touchEvent(&window, screen.get()).move(0, {50, onALine + way});
    QTest::touchEvent(&window, screen.get()).release(0, {50, onALine + 200});
    EXPECT_LT(pane->property("contentY").toDouble(), before - 50);
}

// A person with a finger and a keyboard, the real screens, and the practice classroom behind them.

#include "app/program.h"
#include "practice/server/practiceroom.h"
#include "skins/typefaces.h"
#include "tests/support/fakeplatform.h"

#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Everything is asked of the practice classroom.
Settings trial()
{
    Settings settings;
    for (const char* service : {"webService", "socialDialog", "socialProfile"})
        settings.set(service, "http://127.0.0.1");
    settings.set("mediaServer", "127.0.0.1");
    settings.set("socialLoginId", "1");
    return settings;
}

class Tablet
{
public:
    Tablet()
    {
        Typefaces::load();
        program.start();
        engine.addImportPath("qrc:/");
        engine.setInitialProperties({{"program", QVariant::fromValue(&program)}});
        engine.load(QUrl("qrc:/Classroom/App/Main.qml"));
        window = qobject_cast<QQuickWindow*>(engine.rootObjects().value(0));
        EXPECT_TRUE(window);
        wait(1s);
    }

    void wait(Scheduler::Duration duration)
    {
        for (auto left = duration; left > 0ms; left -= 20ms) {
            time.advance(20ms);
            QCoreApplication::processEvents();
        }
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }

    // What shows this text, or has it as its label.
    QQuickItem* find(const QString& text) const { return findBelow(window->contentItem(), text); }
    static QString text(const QString& key) { return Texts::bundle().text(key); }
    bool shows(const QString& text) const { return find(text) != nullptr; }
    void tap(const QString& text)
    {
        auto* item = find(text);
        ASSERT_TRUE(item) << "nothing on " << screen().toStdString() << " says " << text.toStdString();
        tap(item);
    }
    void tap(QQuickItem* item)
    {
        const QPoint middle = item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
        QTest::mouseClick(window, Qt::LeftButton, {}, middle);
        wait(200ms);
    }
    void type(const QString& text)
    {
        for (const QChar letter : text)
            QTest::keyClick(window, letter.toLatin1());
        wait(40ms);
    }
    QString screen() { return program.navigator()->activeView()->id; }

    ManualScheduler time;
    practice::PracticeRoom room{time};
    FakeStores stores;
    FakeDevice device;
    FakeSystem system;
    Settings settings = trial();
    Platform platform{time, room.http(), stores, device, system, settings, [this] {
                          return rtmp::makeConnection(time, room.connector());
                      }};
    Program program{platform};
    QQmlApplicationEngine engine;
    QQuickWindow* window = nullptr;

private:
    static QQuickItem* findBelow(QQuickItem* item, const QString& text)
    {
        if (!item->isVisible() || item->opacity() == 0)
            return nullptr;
        const auto children = item->childItems();
        for (auto child = children.rbegin(); child != children.rend(); ++child) {
            if (auto* found = findBelow(*child, text))
                return found;
        }
        return item->property("text").toString() == text && item->isEnabled() ? item : nullptr;
    }
};

} // namespace

TEST(Road, leadsFromTheHomeScreenIntoTheClassAndBack)
{
    Tablet tablet;
    const auto& petra = *tablet.room.school().accounts().front();
    tablet.tap(Tablet::text("DVSignIn"));
    ASSERT_EQ(tablet.screen(), "LoginView");
    tablet.type(petra.login);
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.type("wrong");
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(1s);
    ASSERT_EQ(tablet.screen(), "LoginView");
    QTest::keySequence(tablet.window, QKeySequence::SelectAll);
    tablet.type(petra.password);
    tablet.tap(Tablet::text("signInLabel"));
    tablet.wait(2s);
    ASSERT_EQ(tablet.screen(), "SessionListView");
    tablet.tap(Tablet::text("launchLabel"));
    tablet.wait(6s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    ASSERT_TRUE(tablet.program.liveClass());
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
    EXPECT_TRUE(tablet.shows("WhiteBoard 1"));

    tablet.room.endClass();
    tablet.wait(6s);
    EXPECT_EQ(tablet.screen(), "ClassLinkView");
    EXPECT_FALSE(tablet.program.liveClass());
}

TEST(Road, letsAPupilInByALinkAndAName)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    ASSERT_EQ(tablet.screen(), "ClassLinkView");
    tablet.wait(600ms);
    tablet.type(tablet.room.attendeeLink());
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(3s);
    tablet.type("Ann");
    QTest::keyClick(tablet.window, Qt::Key_Return);
    tablet.wait(6s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
}

TEST(Road, followsALinkThatTheSystemHandsOverWhileTheProgramRuns)
{
    Tablet tablet;
    tablet.tap(Tablet::text("DVEnterClsLnk"));
    tablet.wait(600ms);
    emit tablet.system.linkReceived("openclassroom-invites://" + tablet.room.presenterLink());
    tablet.wait(8s);
    ASSERT_EQ(tablet.screen(), "VirtualClassView");
    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
}

TEST(Road, signsInWithASocialAccountThroughTheBrowser)
{
    Tablet tablet;
    tablet.tap(Tablet::text("socialAccountLabel"));
    ASSERT_EQ(tablet.system.opened.size(), 1);

    // The browser shows the network's page; its first link leads back to the program.
    QString page;
    tablet.room.http().sendDetached({.url = QUrl(tablet.system.opened.first())},
                                    [&](const HttpReply& reply) { page = QString::fromUtf8(reply.body); });
    tablet.wait(100ms);
    const auto link = QRegularExpression("href=\"([^\"]+)\"").match(page);
    ASSERT_TRUE(link.hasMatch()) << page.toStdString();
    emit tablet.system.linkReceived(link.captured(1).replace("&amp;", "&"));
    tablet.wait(2s);
    EXPECT_EQ(tablet.screen(), "SessionListView");
    EXPECT_TRUE(tablet.shows("Sam Rivers"));
}

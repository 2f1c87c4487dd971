#include "device/desktopentry.h"
#include "device/localsystem.h"
#ifdef CLASSROOM_HAS_DBUS
#include "device/screenkeeper.h"

#include <QDBusMessage>
#include <QDBusServer>
#include <QDBusVirtualObject>
#endif
#include <QCoreApplication>
#include <QEventLoop>
#include <QFileOpenEvent>
#include <QLocalServer>
#include <QLocalSocket>
#include <QTemporaryDir>
#include <QThread>
#include <gtest/gtest.h>
#include <sys/stat.h>
#ifdef Q_OS_LINUX
#include <sys/syscall.h>
#include <unistd.h>
#endif

TEST(LocalSystem, givesALinkToTheInstanceThatRuns)
{
    const QTemporaryDir folder, other;
    LocalSystem running(folder.path());
    QString taken;
    QEventLoop loop;
    QObject::connect(&running, &System::linkReceived, &loop, [&](const QString& link) {
        taken = link;
        loop.quit();
    });

    bool handed = false;
    const std::unique_ptr<QThread> second(
        QThread::create([&] { handed = LocalSystem(folder.path()).handOver("classroom://join/7"); }));
    second->start(); // at the same moment as the first, which does not listen yet
    QObject::connect(second.get(), &QThread::finished, &loop, [&] {
        if (!handed)
            loop.quit();
    });
    EXPECT_FALSE(running.handOver("mine"));
    running.listen();
    loop.exec();
    second->wait();
    EXPECT_TRUE(handed);
    EXPECT_EQ(taken, "classroom://join/7");
    EXPECT_FALSE(LocalSystem(other.path()).handOver("x"));
}

#ifdef Q_OS_LINUX
// Links lead into classes, and some carry a sign-in.
TEST(LocalSystem, keepsLinksFromOtherAccountsOfTheMachine)
{
    if (geteuid() != 0)
        GTEST_SKIP() << "only root can be somebody else";
    const QTemporaryDir folder, runTime;
    const QByteArray usual = qgetenv("XDG_RUNTIME_DIR");
    qputenv("XDG_RUNTIME_DIR", runTime.path().toLocal8Bit());
    LocalSystem running(folder.path());
    qputenv("XDG_RUNTIME_DIR", usual);
    QString taken;
    QObject::connect(&running, &System::linkReceived, &running, [&](const QString& link) { taken = link; });
    running.listen();
    const QFileInfoList sockets = QDir(runTime.path()).entryInfoList(QDir::System);
    ASSERT_EQ(sockets.size(), 1); // where nobody else gets to, if nobody opens it as this test does
    const QString socket = sockets.first().absoluteFilePath();
    chmod(qPrintable(runTime.path()), 0777);
    chmod(qPrintable(socket), 0777);
    const auto asSomebodyElse = [](const std::function<void()>& act) {
        QEventLoop loop;
        const std::unique_ptr<QThread> other(QThread::create([&] {
            syscall(SYS_setresuid, -1, 65534, -1); // this thread alone
            act();
        }));
        QObject::connect(other.get(), &QThread::finished, &loop, &QEventLoop::quit);
        other->start();
        loop.exec();
    };

    bool isHungUp = false;
    asSomebodyElse([&] {
        QLocalSocket caller;
        caller.connectToServer(socket);
        caller.write("classroom://join/7\n");
        isHungUp = caller.waitForConnected() && caller.waitForDisconnected();
    });
    EXPECT_TRUE(isHungUp);
    EXPECT_EQ(taken, "");
}
#endif

TEST(LocalSystem, takesALinkThatTheSystemOpensWithTheRunningProgram)
{
    const QTemporaryDir folder;
    LocalSystem running(folder.path());
    QString taken;
    QObject::connect(&running, &System::linkReceived, &running, [&](const QString& link) { taken = link; });
    running.listen();
    QFileOpenEvent event(QUrl("fb1://authorize#access_token=a%2Bb"));
    QCoreApplication::sendEvent(QCoreApplication::instance(), &event);
    EXPECT_EQ(taken, "fb1://authorize#access_token=a%2Bb");
}

TEST(LocalSystem, countsTheWayBackFromTheBackgroundAsOpening)
{
    const QTemporaryDir folder;
    LocalSystem running(folder.path());
    int opened = 0;
    QObject::connect(&running, &System::linkReceived, &running, [&] { ++opened; });
    running.listen();
    const auto enter = [](Qt::ApplicationState state) {
        QApplicationStateChangeEvent event(state);
        QCoreApplication::sendEvent(QCoreApplication::instance(), &event);
    };
    for (const auto state : {Qt::ApplicationActive, Qt::ApplicationInactive, Qt::ApplicationActive})
        enter(state); // a notice lay over it
    EXPECT_EQ(opened, 0);
    for (const auto state : {Qt::ApplicationSuspended, Qt::ApplicationInactive, Qt::ApplicationActive})
        enter(state);
    EXPECT_EQ(opened, 1);
}

TEST(DesktopEntry, opensOurAddressesWhereverTheProgramLies)
{
    const QString text = DesktopEntry{
        {R"(/opt/my apps/classroom)", R"(--store=/home/a"b\c $5 100%)", "--media=h:1"},
        {"fb1", "invites"}}.text();
    EXPECT_TRUE(text.contains("\nExec=\"/opt/my apps/classroom\" "
                              R"("--store=/home/a\\"b\\\\c \\$5 100%%" --media=h:1 %u)"
                              "\n"))
        << text.toStdString();
    EXPECT_TRUE(text.contains("\nMimeType=x-scheme-handler/fb1;x-scheme-handler/invites;\n"));
}

TEST(DesktopEntry, leavesInvitationsToTheStartThatKnowsTheService)
{
    const QTemporaryDir home;
    const QByteArray usual = qgetenv("XDG_DATA_HOME"), programs = qgetenv("PATH");
    qputenv("XDG_DATA_HOME", home.path().toLocal8Bit());
    qputenv("PATH", ""); // the desktop is not asked
    const auto start = [&](const QStringList& options) {
        DesktopEntry{QStringList{"/usr/bin/classroom"} + options, {"invites"}}.install();
        QFile entry(home.filePath("applications/classroom-links.desktop"));
        EXPECT_TRUE(entry.open(QIODevice::ReadOnly));
        return QString(entry.readAll()).section("Exec=/usr/bin/classroom ", 1).section(" %u", 0, 0);
    };
    EXPECT_EQ(start({"--practice=http://h"}), "--practice=http://h");
    EXPECT_EQ(start({"--store=/a"}), "--store=/a"); // the practice classroom is over
    EXPECT_EQ(start({"--settings=/school"}), "--settings=/school");
    EXPECT_EQ(start({"--store=/a"}), "--settings=/school"); // from the menu
    EXPECT_EQ(start({"--settings=/other"}), "--settings=/other");
    qputenv("XDG_DATA_HOME", usual);
    qputenv("PATH", programs);
}

#ifdef CLASSROOM_HAS_DBUS
namespace {

// A desktop that notes what it is asked, and tells whom to mention when it is over.
class Desktop : public QDBusVirtualObject
{
public:
    QString introspect(const QString&) const override { return {}; }
    bool handleMessage(const QDBusMessage& message, const QDBusConnection& connection) override
    {
        heard.append(message.member());
        if (message.member() == "Inhibit")
            connection.send(message.createReply(QVariant(41u + uint(heard.size()))));
        else
            heard.last() += ' ' + message.arguments().value(0).toString();
        if (onHeard)
            onHeard();
        return true;
    }
    QStringList heard;
    std::function<void()> onHeard;
};

} // namespace

TEST(ScreenKeeper, keepsTheScreenOnUntilItIsOver)
{
    Desktop desktop;
    QDBusServer server;
    std::optional<QDBusConnection> there;
    QObject::connect(&server, &QDBusServer::newConnection, &desktop, [&](QDBusConnection connection) {
        connection.registerVirtualObject("/org/freedesktop/ScreenSaver", &desktop);
        there = connection;
    });
    ScreenKeeper keeper(QDBusConnection::connectToPeer(server.address(), "desktop"));
    QEventLoop loop;
    while (!there)
        loop.processEvents(QEventLoop::WaitForMoreEvents);

    keeper.keepAwake(true);
    keeper.keepAwake(true);  // once is enough
    keeper.keepAwake(false); // before the desktop has answered
    desktop.onHeard = [&] {
        if (desktop.heard.size() == 2)
            loop.quit();
    };
    loop.exec();
    EXPECT_EQ(desktop.heard, (QStringList{"Inhibit", "UnInhibit 42"}));
    QDBusConnection::disconnectFromPeer("desktop");
}
#endif

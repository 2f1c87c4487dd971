#include "device/localsystem.h"

#include <QEventLoop>
#include <QTemporaryDir>
#include <QThread>
#include <gtest/gtest.h>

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

/*
 * Lets a timer throw inside the event loop and checks that the application reports the error and
 * keeps running.
 */
#include "base/eventloopscheduler.h"
#include "shell/guardedapplication.h"

#include <gtest/gtest.h>

TEST(GuardedApplication, goesOnAfterAnErrorThatNobodyCaught)
{
    testing::internal::CaptureStderr();
    EventLoopScheduler time;
    int ticks = 0;
    const Timer clock = time.every(1ms, [&] {
        // quit() does not leave the handler, so the third tick throws too.
        if (++ticks == 3)
            QCoreApplication::quit();
        throw std::runtime_error("a broken document");
    });
    // Ends the loop if the ticks stop after the first error.
    const Timer givingUp = time.after(10s, [] { QCoreApplication::quit(); });
    QCoreApplication::exec();
    EXPECT_EQ(ticks, 3);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("a broken document"), std::string::npos);
}

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    GuardedApplication app(argc, argv);
    return RUN_ALL_TESTS();
}

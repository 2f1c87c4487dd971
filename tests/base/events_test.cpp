#include "base/events.h"

#include <gtest/gtest.h>

namespace {

struct Rang
{
    static constexpr auto name = "rang";
    int times = 1;
};
struct Ended
{
    static constexpr auto name = "ended";
};

} // namespace

TEST(EventTarget, hasOneListenerForEachOwnerAndKind)
{
    EventTarget bell;
    QObject ann;
    const Lifetime ben;
    int heard = 0;
    bell.on<Rang>(&ann, [&](const Rang& rang) { heard += rang.times; });
    EXPECT_THROW(bell.on<Rang>(&ann, [&] { heard += 1000; }), std::logic_error);
    bell.on<Rang>(ben, [&] { heard += 10; });
    bell.raise(Rang{2});
    EXPECT_EQ(heard, 12);
    bell.off<Rang>(ben);
    bell.raise(Rang{});
    EXPECT_EQ(heard, 13);
    EXPECT_TRUE(bell.isHeard<Rang>());
    EXPECT_FALSE(bell.isHeard<Ended>());
}

TEST(EventTarget, endsSubscriptionsWithTheirOwners)
{
    EventTarget bell;
    int heard = 0;
    {
        const QObject ann;
        const Lifetime ben;
        bell.on<Rang>(&ann, [&] { ++heard; });
        bell.on<Rang>(ben, [&] { ++heard; });
    }
    bell.raise<Rang>();
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(bell.listenerCount(), 0);
}

TEST(EventTarget, keepsListenersAddedOrRemovedDuringAnEventOutOfIt)
{
    EventTarget bell;
    const Lifetime ann, ben, cleo;
    QString heard;
    bell.on<Rang>(ann, [&] {
        heard += 'a';
        bell.off<Rang>(ben);
        if (heard.size() == 1)
            bell.on<Rang>(cleo, [&] { heard += 'c'; });
    });
    bell.on<Rang>(ben, [&] { heard += 'b'; });
    bell.raise<Rang>();
    EXPECT_EQ(heard, "a");
    bell.raise<Rang>();
    EXPECT_EQ(heard, "aac");
}

TEST(EventTarget, mayBeDestroyedByItsOwnEvent)
{
    auto bell = std::make_unique<EventTarget>();
    const Lifetime ann, ben;
    int heard = 0;
    bell->on<Ended>(ann, [&] { bell.reset(); });
    bell->on<Ended>(ben, [&] { ++heard; });
    bell->raise<Ended>();
    EXPECT_EQ(heard, 0);
}

#include "rtmp/sharedobject.h"

#include <gtest/gtest.h>

using namespace rtmp;

namespace {

struct Heard
{
    explicit Heard(SharedObject& object)
    {
        object.onSync = [this](const Sync& sync) {
            QStringList names;
            for (const auto& change : sync.changes)
                names.append(change.slot + QStringLiteral("CAR-").at(change.kind));
            events.append((sync.first ? "first " : "") + names.join(u','));
        };
    }
    QStringList events;
};

} // namespace

TEST(MemoryObjects, giveAFullFirstEventAndThenOneForEachChange)
{
    ManualScheduler time;
    MemoryObjects objects(time);
    const auto ann = objects.open("room");
    Heard first(*ann);
    ann->set("x", 1);
    ann->set("x", 2);
    EXPECT_TRUE(ann->value("x").isUndefined());
    time.settle();
    EXPECT_EQ(first.events, QStringList({"first ", "xA", "xA"}));

    const auto ben = objects.open("room");
    Heard second(*ben);
    time.settle();
    EXPECT_EQ(ben->value("x"), Value(2));
    ben->remove("x");
    time.settle();
    EXPECT_EQ(second.events, QStringList({"first xC", "xR"}));
    EXPECT_EQ(first.events.last(), "xR");
}

TEST(MemoryObjects, letAHandleGoInsideItsOwnReport)
{
    ManualScheduler time;
    MemoryObjects objects(time);
    auto ann = objects.open("room");
    ann->onSync = [&](const Sync&) { ann.reset(); };
    time.settle();
    objects.set("room", "x", 1);
    time.settle();
    EXPECT_FALSE(ann);
}

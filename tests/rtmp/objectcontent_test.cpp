/*
 * Checks how the slots of a shared object are kept. A slot table goes through many random steps
 * next to a plain vector that does the same, and both must agree after each step. A second test
 * writes a contradictory first message, reads it back through the message reader and looks at the
 * content it leaves.
 */
#include "rtmp/objectcontent.h"

#include <gtest/gtest.h>
#include <random>

using namespace Qt::StringLiterals;
using namespace rtmp;

namespace {

QStringList named(const std::vector<SlotChange>& changes)
{
    QStringList names;
    for (const auto& change : changes)
        names.append(change.slot);
    return names;
}

} // namespace

// Against the plainest way to keep slots, through growth and with many removed ones in between.
TEST(SlotTable, holdsWhatWasSetLast)
{
    // The fixed seed makes each run take the same steps, so a failure can be repeated.
    std::mt19937 chance(1);
    SlotTable table;
    std::vector<std::pair<QString, int>> plain;
    for (int step = 0; step < 20'000; ++step) {
        // With only 300 names for 20,000 steps, names are set, overwritten, removed and set again
        // many times, and unknown ones are removed too.
        const QString name = u"s_line_"_s + QString::number(chance() % 300);
        const auto known =
            std::find_if(plain.begin(), plain.end(), [&](const auto& slot) { return slot.first == name; });
        if (chance() % 2 == 0) {
            table.set(name, step);
            // An overwritten slot keeps its place in the vector; one that was removed and set
            // again goes to the end. The table must keep the same order, which is compared after
            // the loop.
            if (known == plain.end())
                plain.emplace_back(name, step);
            else
                known->second = step;
        } else {
            table.remove(name);
            if (known != plain.end())
                plain.erase(known);
        }
        ASSERT_EQ(table.size(), plain.size());
        // Picks a random slot that is present. When there is none, it takes the current name with
        // 0, and the last check in the loop makes sure that the table really finds nothing, as a
        // stored 0 would look the same.
        const auto& [some, value] = plain.empty() ? std::pair(name, 0) : plain[chance() % plain.size()];
        ASSERT_EQ(table.find(some) ? table.find(some)->toInt() : 0, value);
        ASSERT_TRUE(!plain.empty() || !table.find(name));
    }
    auto next = plain.begin();
    table.forEachName([&](const QString& name) { EXPECT_EQ(name, next++->first); });
    EXPECT_EQ(next, plain.end());
}

// No sound server does it, and a client that believes such a message would show what isn't there.
TEST(ObjectContent, takesTheLastWordOfAFirstEventThatContradictsItself)
{
    const Message message = writeObjectMessage({u"tab"_s,
                                                0,
                                                true,
                                                {{ObjectEvent::UseSuccess},
                                                 {ObjectEvent::Change, u"early"_s, 1},
                                                 {ObjectEvent::Clear},
                                                 {ObjectEvent::Change, u"twice"_s, 2},
                                                 {ObjectEvent::Change, u"gone"_s, 3},
                                                 {ObjectEvent::Change, u"twice"_s, 4},
                                                 {ObjectEvent::Remove, u"gone"_s},
                                                 {ObjectEvent::Change, u"late"_s, 5}}},
                                               Encoding::Amf0);
    ObjectMessageReader reader(message);
    ObjectContent content;
    // Clear drops "early", and "gone" is removed after it was set. "twice" is named once, at its
    // first place, with its second value 4.
    EXPECT_EQ(named(content.fill(reader)), (QStringList{u"twice"_s, u"late"_s}));
    EXPECT_EQ(content.slotNames(), (QStringList{u"twice"_s, u"late"_s}));
    EXPECT_EQ(content.value(u"twice"_s), Value(4));
    EXPECT_TRUE(content.value(u"gone"_s).isUndefined());
    EXPECT_TRUE(content.value(u"early"_s).isUndefined());
}

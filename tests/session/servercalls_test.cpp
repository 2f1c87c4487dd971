/*
 * Checks that ServerCalls turns loosely typed arguments into those of the bound method, and copes
 * with too many, too few, or a name that nobody has taken.
 */
#include "session/servercalls.h"

#include <gtest/gtest.h>

namespace {

struct Layer
{
    void rename(int id, const QString& name, bool loud)
    {
        heard = QStringLiteral("%1 %2 %3").arg(id).arg(name, loud ? "loud" : "");
    }
    Value check(const Value& first) { return first.isUndefined() ? 0 : 1; }
    QString heard;
};

} // namespace

TEST(ServerCalls, readArgumentsAsTheMethodWantsThem)
{
    Layer layer;
    ServerCalls calls;
    calls.take("rename", &layer, &Layer::rename);
    calls.take("check", &layer, &Layer::check);

    calls.call("rename", {"17", "Ann", "true", "one too many"});
    EXPECT_EQ(layer.heard, "17 Ann loud");
    // The missing name and flag read as empty and false, which leaves 17 and two spaces.
    calls.call("rename", {17});
    EXPECT_EQ(layer.heard, "17  ");
    EXPECT_EQ(calls.call("check", {}), Value(0));
    EXPECT_TRUE(calls.call("unheardOf", {1, 2}).isUndefined());
}

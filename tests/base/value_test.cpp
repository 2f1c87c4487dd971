#include "base/recordlist.h"

#include <gtest/gtest.h>

TEST(Record, isSharedAndKeepsUnknownFieldsInOrder)
{
    const Record user{{"userID", 7}, {"theme", "dark"}, {"userAudio", "TRUE"}};
    Record seen = user;
    seen.set(u"userID", "7");
    seen.set(u"extra", Record{{"a", 1}});
    EXPECT_EQ(user.keys(), QStringList({"userID", "theme", "userAudio", "extra"}));
    EXPECT_TRUE(user.flag(u"userAudio"));
    EXPECT_EQ(user.integer(u"userID"), 7);
    EXPECT_EQ(user.text(u"missing", "?"), "?");
    Record other = user.copy();
    other.remove(u"theme");
    EXPECT_TRUE(user.contains(u"theme"));
}

TEST(Record, findsFieldsHoweverManyThereAre)
{
    Record big;
    for (int i = 0; i < 100; ++i)
        big.set(QString::number(i), i);
    big.remove(u"50");
    big.set(u"99", "last");
    EXPECT_FALSE(big.contains(u"50"));
    EXPECT_EQ(big.integer(u"51"), 51);
    EXPECT_EQ(big.text(u"99"), "last");
    EXPECT_EQ(big.size(), 99);
}

TEST(Value, comparesIdsByValue)
{
    const struct
    {
        Value a, b;
        bool same;
    } rows[] = {
        {7, 7, true},  {7, "7", true},  {"7", "7.0", true},        {"ann", "ann", true},
        {7, 8, false}, {"", "", false}, {Value(), Value(), false}, {Value(), "undefined", false},
    };
    for (const auto& row : rows)
        EXPECT_EQ(sameId(row.a, row.b), row.same)
            << row.a.describe().toStdString() << " " << row.b.describe().toStdString();
}

TEST(Value, readsAListWhoseEntriesHaveNames)
{
    EXPECT_EQ(Value(Record{{"7", "ann"}, {"4", "ben"}}).toList(), ValueList({"ann", "ben"}));
    EXPECT_TRUE(Value("ann").toList().empty());
}

TEST(RecordList, showsFieldsOfSharedRecordsToViews)
{
    RecordList people({"userInfo.userName", "connectTime"});
    const Record ann{{"userInfo", Record{{"userName", "Ann"}}}, {"connectTime", 5}};
    people.append(ann);
    int changes = 0;
    QObject::connect(&people, &QAbstractItemModel::dataChanged, [&] { ++changes; });
    ann.record(u"userInfo").set(u"userName", "Anna");
    people.refresh();
    EXPECT_EQ(people.data(people.index(0), Qt::UserRole), QVariant("Anna"));
    EXPECT_EQ(people.roleNames().value(Qt::UserRole), "userName");
    EXPECT_EQ(changes, 1);
}

#include "live/owninset.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

struct Inset : testing::Test
{
    Inset()
    {
        inset.onPlaced = [this](const QString& corner) { placed.append(corner); };
        inset.resize(244, 140);
    }
    OwnInset inset;
    QStringList placed;
};

TEST_F(Inset, snapsIntoTheNearestCorner)
{
    EXPECT_EQ(inset.rectangle(), QRectF(244 - 82 - 4, 140 - 47 - 4, 82, 47));
    const struct
    {
        const char* why;
        QPointF dropped;
        QString corner;
        QPointF place, toggle;
    } rows[] = {
        {"the middle line belongs to the left", {122, 90}, u"bottomLeft"_s, {2, 89}, {67, 89}},
        {"beyond the edge", {400, 300}, u"bottomRight"_s, {158, 89}, {158, 89}},
        {"right above", {130, 10}, u"topRight"_s, {158, 2}, {223, 2}},
        {"left above", {-20, -10}, u"topLeft"_s, {2, 2}, {2, 2}},
    };
    for (const auto& row : rows) {
        inset.drag(row.dropped.x(), row.dropped.y());
        EXPECT_EQ(inset.rectangle().topLeft(), row.dropped) << row.why;
        inset.drop();
        EXPECT_EQ(inset.corner(), row.corner) << row.why;
        EXPECT_EQ(inset.rectangle().topLeft(), row.place) << row.why;
        EXPECT_EQ(inset.togglePlace(), row.toggle) << row.why;
    }
    EXPECT_EQ(placed.size(), 4);
}

TEST_F(Inset, foldsIntoItsCornerAndComesBack)
{
    inset.showHide();
    EXPECT_TRUE(inset.isFolded());
    EXPECT_EQ(inset.togglePlace(), QPointF(244 - 25, 140 - 25));
    inset.drag(0, 0);
    inset.drop();
    inset.setMyContainerToDefault();
    EXPECT_FALSE(inset.isFolded());
    EXPECT_EQ(inset.corner(), "bottomRight");
}

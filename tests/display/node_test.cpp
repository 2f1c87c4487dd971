#include "figures.h"

#include <QRandomGenerator>
#include <gtest/gtest.h>

using display::Node;
using display::NodePtr;

namespace {

QStringList names(const Node& node)
{
    QStringList names;
    for (const NodePtr& child : node.children())
        names << child->name();
    return names;
}

} // namespace

TEST(Colour, isTheLowPartOfWhatPeersWrite)
{
    EXPECT_EQ(display::colour(0x00FF00), Qt::green);
    EXPECT_EQ(display::colour(0xFF00FF00), Qt::green) << "with its opacity";
    EXPECT_EQ(display::colour(-1), Qt::white);
}

TEST(Node, keepsItsChildrenInOrder)
{
    const auto parent = std::make_shared<Node>();
    for (const char* name : {"a", "b", "c"})
        parent->add(std::make_shared<Node>(name));
    parent->child("a")->moveTo(9);
    EXPECT_EQ(names(*parent), QStringList({"b", "c", "a"}));
    parent->insert(1, parent->child("a"));
    EXPECT_EQ(names(*parent), QStringList({"b", "a", "c"}));

    const NodePtr taken = parent->child("a");
    const auto other = std::make_shared<Node>();
    other->add(taken);
    EXPECT_EQ(names(*parent), QStringList({"b", "c"}));
    EXPECT_EQ(taken->parent(), other.get());
    taken->add(other);
    EXPECT_EQ(other->parent(), nullptr) << "a node must not hold itself";
}

// Boards of thousands of shapes find them by name and place, while others come and go.
TEST(Node, findsChildrenAmongManyAsASearchWould)
{
    QRandomGenerator random(7);
    const auto parent = std::make_shared<Node>();
    for (int step = 0; step < 3000; ++step) {
        const int at = int(random.bounded(parent->childCount() + 1));
        if (random.bounded(4) == 0 && at < parent->childCount())
            parent->remove(*parent->childAt(at));
        else if (random.bounded(4) == 0 && at < parent->childCount())
            parent->childAt(at)->moveTo(int(random.bounded(parent->childCount())));
        else
            parent->insert(at, std::make_shared<Node>(QString::number(random.bounded(400))));

        const QString name = QString::number(random.bounded(400));
        const NodePtr found = parent->child(name);
        const qsizetype lowest = names(*parent).indexOf(name);
        ASSERT_EQ(found ? parent->indexOf(*found) : -1, lowest);
    }
}

TEST(Node, isHitOnlyWhereSomethingIsPainted)
{
    const auto root = blockNode("root", {0, 0, 300, 300});
    const auto ring = std::make_shared<Node>("ring");
    QPainterPath circle;
    circle.addEllipse(QPointF(), 50, 50);
    ring->draw(display::Figure{circle, display::Line{4, Qt::black}});
    ring->setPosition({100, 100});
    root->add(ring);
    const auto glass = blockNode("glass", {-10, -40, 20, 80}, display::colour(0xFFFFFF, 0));
    glass->setPosition({220, 100});
    glass->setRotation(90);
    root->add(glass);

    const struct
    {
        const char* why;
        QPointF point;
        const char* name;
    } rows[] = {
        {"inside a ring without fill", {100, 100}, "root"},
        {"on its line", {151, 100}, "ring"},
        {"beside its line", {153, 100}, "root"},
        {"an invisible fill takes presses", {220, 100}, "glass"},
        {"a turned node is hit where it lies now", {255, 100}, "glass"},
        {"not where it lay before", {220, 135}, "root"},
        {"nothing there", {400, 400}, nullptr},
    };
    for (const auto& row : rows) {
        const NodePtr hit = root->hit(row.point);
        EXPECT_EQ(hit ? hit->name() : QString(), row.name ? row.name : "") << row.why;
    }
    ring->takesInput = false;
    EXPECT_EQ(root->hit({151, 100}), root) << "without input it lets the press through";
    root->childrenTakeInput = false;
    EXPECT_EQ(root->hit({220, 100}), root) << "a press on a child is a press on the parent";
    glass->setVisible(false);
    root->childrenTakeInput = true;
    EXPECT_EQ(root->hit({220, 100}), root);
}

TEST(Node, describesWhatItShows)
{
    const auto root = std::make_shared<Node>("board");
    const auto pen = std::make_shared<Node>("pen");
    pen->draw(display::Ink{{{0, 0}}, {2, Qt::blue}});
    pen->lineTo({10, 2.5});
    pen->setPosition({5, 7});
    pen->setRotation(30);
    root->add(pen);
    root->add(blockNode("gone", {0, 0, 1, 1}));
    root->child("gone")->setVisible(false);
    EXPECT_EQ(root->describe(), "board at 0,0\n"
                                "  pen at 5,7 turned 30\n"
                                "    ink line 2 #ff0000ff 0,0 10,2.5\n");
}

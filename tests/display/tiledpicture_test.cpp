#include "display/tiledpicture.h"

#include "display/painting.h"
#include "figures.h"

#include <QPainter>
#include <QRandomGenerator>
#include <ctime>
#include <gtest/gtest.h>

using namespace display;

namespace {

QImage joined(const TiledPicture& picture, const QRect& part)
{
    QImage whole(part.size(), QImage::Format_ARGB32_Premultiplied);
    whole.fill(Qt::transparent);
    QPainter painter(&whole);
    for (const auto& place : picture.places())
        painter.drawImage(TiledPicture::area(place).topLeft() - part.topLeft(), picture.tile(place));
    return whole;
}

QImage paintedAtOnce(const Node& root, const QRect& part, double scale)
{
    QImage whole(part.size(), QImage::Format_ARGB32_Premultiplied);
    whole.fill(Qt::transparent);
    QPainter painter(&whole);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.translate(-part.topLeft());
    painter.scale(scale, scale);
    paint(painter, root, QRectF(part.topLeft() / scale, part.size() / scale));
    return whole;
}

// The largest difference of any colour part: where pictures are cut into tiles, edges may round otherwise.
int difference(const QImage& a, const QImage& b)
{
    int most = 0;
    for (int y = 0; y < a.height(); ++y) {
        const uchar* left = a.constScanLine(y);
        const uchar* right = b.constScanLine(y);
        for (int x = 0; x < a.width() * 4; ++x)
            most = std::max(most, std::abs(left[x] - right[x]));
    }
    return most;
}

struct Editor
{
    QRandomGenerator random{42};
    NodePtr root = blockNode("board", {0, 0, 600, 400}, Qt::white);

    double any(double most) { return random.bounded(most); }
    NodePtr someChild() { return root->childAt(int(random.bounded(root->childCount()))); }
    NodePtr newChild()
    {
        const QColor colour = QColor::fromRgb(random.bounded(0x1000000U));
        const auto node = std::make_shared<Node>();
        const auto kind = random.bounded(12);
        if (kind == 0) {
            node->draw(Ink{{{0, 0}, {any(900), any(900)}}, {700, colour}}); // over most of the rest
        } else if (kind < 7) {
            node->draw(Ink{{{0, 0}, {any(90), any(90)}}, {1 + any(20), colour}});
        } else {
            const double wide = kind < 9 ? 900 : 60;
            node->draw(block({-any(wide), -any(wide), wide, wide}, colour));
            node->add(blockNode("inner", {0, 0, 20, 20}, Qt::yellow));
            for (int more = kind == 11 ? 60 : 0; more > 0; --more)
                node->add(blockNode("clear", {any(90), any(90), 30, 30}, QColor(200, 0, 90, 40)));
        }
        node->setPosition({any(600), any(400)});
        return node;
    }
    void edit()
    {
        const NodePtr child = root->childCount() ? someChild() : nullptr;
        switch (child ? random.bounded(10) : 0) {
        case 0:
        case 1:
            root->insert(int(random.bounded(root->childCount() + 1)), newChild());
            break;
        case 2:
            root->remove(*child);
            break;
        case 3:
            child->setPosition({any(600), any(400)});
            break;
        case 4:
            child->moveTo(int(random.bounded(root->childCount())));
            break;
        case 5:
            child->setRotation(any(360));
            break;
        case 6:
            child->setOpacity(0.2 + any(0.8));
            break;
        case 7:
            child->setVisible(random.bounded(3) > 0);
            break;
        case 8:
            child->setMoving(random.bounded(2));
            break;
        case 9:
            if (std::holds_alternative<Ink>(child->drawing().back()))
                child->lineTo({any(90), any(90)});
            else
                child->childAt(0)->setPosition({any(40), any(40)});
            break;
        }
    }
};

} // namespace

TEST(TiledPicture, showsAfterEveryEditWhatPaintingAllAnewWouldShow)
{
    for (const double scale : {1.0, 1.5}) {
        for (const bool isSlow : {false, true}) {
            Editor editor;
            TiledPicture picture(editor.root, [] {});
            picture.setScale(scale);
            const QRect part(40, 30, 700, 500);
            const auto isLate = [&] { return isSlow && editor.random.bounded(4) == 0; };
            for (int step = 0; step < 200; ++step) {
                for (quint32 edits = editor.random.bounded(4); edits > 0; --edits)
                    editor.edit();
                picture.update(part, isLate);
                if (step % 5 > 0)
                    continue;
                while (!picture.isComplete())
                    picture.update(part, isLate);
                const int off = difference(joined(picture, part), paintedAtOnce(*editor.root, part, scale));
                ASSERT_LE(off, 4) << "scale " << scale << " step " << step << " slow " << isSlow;
            }
        }
    }
}

TEST(TiledPicture, paintsOnlyTilesThatChanged)
{
    const auto root = blockNode("board", {0, 0, 2000, 2000}, Qt::white);
    const auto pen = std::make_shared<Node>();
    root->add(pen);
    int changes = 0;
    TiledPicture picture(root, [&] { ++changes; });
    const QRect view(0, 0, 1000, 500);
    EXPECT_EQ(picture.update(view).size(), 8U);
    EXPECT_TRUE(picture.update(view).empty());

    pen->draw(Ink{{{10, 10}, {20, 20}}, {2, Qt::black}});
    EXPECT_GT(changes, 0);
    EXPECT_EQ(picture.update(view), std::vector({TiledPicture::Place(0, 0)}));
    pen->lineTo({300, 20});
    EXPECT_EQ(picture.update(view), std::vector({TiledPicture::Place(0, 0), TiledPicture::Place(1, 0)}));
    pen->draw(Ink{{{1500, 1500}, {1600, 1500}}, {2, Qt::black}});
    EXPECT_TRUE(picture.update(view).empty()) << "what lies out of view is painted when it comes into view";
}

// The delete tool blurs what lies under it, and somebody may have drawn that far beyond the board.
TEST(TiledPicture, blursNoMoreThanIsSeen)
{
    const auto root = blockNode("board", {0, 0, 1600, 1600}, Qt::white);
    const auto large = blockNode("large", {-3500, -3500, 8000, 8000});
    large->setBlur(4);
    root->add(large);
    TiledPicture picture(root, [] {});
    const QRect view(0, 0, 1000, 500);
    const std::clock_t begin = std::clock();
    picture.update(view);
    EXPECT_LT(double(std::clock() - begin) / CLOCKS_PER_SEC, 0.5);
    EXPECT_EQ(joined(picture, view).pixelColor(500, 250), QColor(Qt::red));
}

TEST(TiledPicture, canBeLeftInTheMiddleOfAGroup)
{
    struct Piece : Painted
    {
        explicit Piece(int& count) : painted(count) {}
        void paint(QPainter&, const QRectF&) const override { ++painted; }
        QRectF bounds() const override { return {0, 0, 200, 200}; }
        QString describe() const override { return {}; }
        int& painted;
    };
    int painted = 0;
    const auto root = blockNode("board", {0, 0, 2000, 2000}, Qt::white);
    TiledPicture picture(root, [] {});
    const QRect view(0, 0, 200, 200);
    picture.update(view);
    for (int i = 0; i < 20; ++i) { // the first ones settle
        const auto outer = std::make_shared<Node>(), inner = std::make_shared<Node>();
        outer->add(inner);
        for (int j = 0; j < 100; ++j) {
            const auto member = std::make_shared<Node>();
            member->draw(std::make_shared<Piece>(painted));
            inner->add(member);
        }
        root->add(outer);
        do {
            painted = 0;
            picture.update(view, [] { return true; });
            ASSERT_LE(painted, 2) << "in one step, with group " << i;
        } while (!picture.isComplete());
    }
}

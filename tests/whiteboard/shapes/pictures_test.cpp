/*
 * Places picture shapes on a board and lets a fake web answer them, to check what is asked for,
 * what is shown and what is refused. The functions at the top build small image files in memory,
 * some of which claim to be huge. A test usually calls place(), which may send a request, and then
 * arrives(), which sets the answer and advances the clock by the latency; shown() then reads the
 * result from the drawing. Web, cache and worker run on the board's clock, so nothing happens
 * between these calls.
 */
#include "base/schedulerworker.h"
#include "drawing/picturecache.h"
#include "samples.h"
#include "skins/ipadembededicon.h"
#include "tests/support/fakeplatform.h"

#include <QBuffer>
#include <gmock/gmock.h>

using namespace Qt::StringLiterals;

namespace {

// Red on the left and blue on the right, so that a swap of sides or of colour channels would show.
QImage twoPixels()
{
    QImage image(2, 1, QImage::Format_RGB32);
    image.setPixel(0, 0, 0xFFFF0000);
    image.setPixel(1, 0, 0xFF0000FF);
    return image;
}

QByteArray file(const QImage& image, const char* format)
{
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, format);
    return buffer.data();
}

// Lets bytes up to 0xFF be written as plain numbers; the cast to char keeps their eight bits.
QByteArray bytes(std::initializer_list<int> values)
{
    QByteArray all;
    for (const int value : values)
        all += char(value);
    return all;
}

// Grey all over: of its picture the file needs to hold nothing.
QByteArray photograph(int kind, int side, int coloursInPass)
{
    // The length counts its own two bytes, hence the 2. Its high byte is fixed at 0, so a body may
    // have at most 253 bytes; the longest one here has 65.
    const auto part = [](int mark, const QByteArray& body) {
        return bytes({0xFF, mark, 0, int(body.size()) + 2}) + body;
    };
    // The side is stored with the high byte first: 8000 becomes 31 and 64.
    const int high = side >> 8, low = side & 0xFF;
    // Names the colours that this pass holds. With one of the three declared, a reader must expect
    // the others in later passes and keep room for the whole picture until then.
    QByteArray pass = bytes({coloursInPass});
    for (int colour = 1; colour <= coloursInPass; ++colour)
        pass += bytes({colour, 0});
    const QByteArray code = bytes({1}) + QByteArray(16, '\0');
    return bytes({0xFF, 0xD8}) + part(0xDB, bytes({0}) + QByteArray(64, '\1')) +
           part(kind, bytes({8, high, low, high, low, 3, 1, 0x11, 0, 2, 0x11, 0, 3, 0x11, 0})) +
           part(0xC4, bytes({0}) + code) + part(0xC4, bytes({0x10}) + code) +
           part(0xDA, pass + bytes({0, kind == 0xC0 ? 63 : 0, 0})) + bytes({0xFF, 0xD9});
}

// As a camera writes it that was held upright.
QByteArray onItsSide(const QImage& stored)
{
    const QByteArray tag =
        "Exif"_ba + bytes({0, 0}) + "II"_ba +
        bytes({42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, 6, 0, 0, 0, 0, 0, 0, 0});
    // Goes in behind the first two bytes of the finished file, again with a length that counts
    // itself. The pixels stay as they were stored; the tag alone asks for the turn.
    return file(stored, "JPEG").insert(2, bytes({0xFF, 0xE1, 0, int(tag.size()) + 2}) + tag);
}

// Black, in a few bytes.
QByteArray packedDrawing(int side)
{
    // Low byte first, and just two bytes of the value are written, so it must stay below 65536.
    // The file length of 54 + 1024 + 2 = 1080 becomes 56 and 4.
    const auto number = [](int value) { return bytes({value & 0xFF, value >> 8, 0, 0}); };
    // The side is a mere number in the header, so the file has 1080 bytes whatever size it claims.
    constexpr int header = 54, colours = 1024, eightBits = 8, packed = 1;
    return "BM"_ba + number(header + colours + 2) + number(0) + number(header + colours) + number(40) +
           number(side) + number(side) + bytes({1, 0, eightBits, 0}) + number(packed) + number(2) +
           QByteArray(16 + colours, '\0') + bytes({0, 1});
}

struct Pictures : testing::Test, Board
{
    FakeHttp web{time};
    Pictures()
    {
        // Replaces the board's cache before any shape is placed. The worker gets the same clock,
        // so pictures are decoded while a test advances the time.
        context->dicBitmaps = std::make_shared<PictureCache>(
            time, web, QUrl("https://content.example/files/"), std::make_unique<TurnWorker>(time));
    }
    ShapePtr place(const QString& address, QPointF start = {0, 0}, QPointF end = {20, 10})
    {
        return add({"content", start, end, address});
    }
    // What all that were asked for turns out to be; nothing for a host that cannot be reached.
    void arrives(const QByteArray& file)
    {
        // Holds a copy of the file, because the answer is called later, while time advances, and
        // stays set for requests after that.
        web.answer = [file](const HttpRequest&) {
            return file.isEmpty() ? HttpReply{} : FakeHttp::page(file);
        };
        time.advance(web.latency);
    }
    QStringList asked() const
    {
        QStringList addresses;
        for (const HttpRequest& request : web.requests)
            addresses << request.url.toString();
        return addresses;
    }
    static const display::Picture* shown(const ShapePtr& shape)
    {
        // Null while there is no drawing or its last operation is no picture, as with the outline.
        // The result points into the shape's drawing, so ask again after anything that may redraw
        // it.
        return shape->drawing().empty() ? nullptr : std::get_if<display::Picture>(&shape->drawing().back());
    }
};

} // namespace

TEST_F(Pictures, standInOutlineUntilTheFileHasCome)
{
    const ShapePtr first = place("https://a.example/p.png");
    // Drawn from the lower right to the upper left, so the same file must appear mirrored and
    // upside down. It shares the request of the first shape.
    const ShapePtr second = place("https://a.example/p.png", {20, 10}, {0, 0});
    const ShapePtr gone = place("https://a.example/p.png");
    canvas->remove(*gone);
    EXPECT_EQ(shown(first), nullptr);
    EXPECT_EQ(first->drawing().size(), 1U);
    arrives(file(twoPixels(), "PNG"));
    EXPECT_EQ(web.requests.size(), 1u);
    ASSERT_NE(shown(first), nullptr);
    ASSERT_NE(shown(second), nullptr);
    EXPECT_EQ(shown(first)->image.pixel(1, 0), 0xFF0000FF);
    EXPECT_EQ(shown(first)->box, QRectF(-10, -5, 20, 10));
    EXPECT_FALSE(shown(first)->mirrored || shown(first)->upsideDown);
    EXPECT_TRUE(shown(second)->mirrored && shown(second)->upsideDown);
    // Placed after the file has come, it shows the picture at once and the number of requests
    // stays at one.
    EXPECT_NE(shown(place("https://a.example/p.png")), nullptr);
    EXPECT_EQ(web.requests.size(), 1u);
}

TEST_F(Pictures, muchLargerThanTheirBoxAreMadeSmallerWithoutLosingLines)
{
    QImage lines(4000, 2000, QImage::Format_RGB32);
    for (int y = 0; y < lines.height(); ++y)
        std::fill_n(reinterpret_cast<QRgb*>(lines.scanLine(y)), lines.width(),
                    y % 2 ? 0xFFFFFFFF : 0xFF000000);
    const ShapePtr shape = place("https://a.example/lines.png", {0, 0}, {100, 50});
    arrives(file(lines, "PNG"));
    ASSERT_NE(shown(shape), nullptr);
    // A quarter more than the box of 100 by 50, with the half pixel of 62.5 cut.
    EXPECT_EQ(shown(shape)->image.size(), QSize(125, 62));
    // Black and white rows mixed give a middle grey. Had single rows been picked instead, the
    // pixel would be near 0 or 255.
    EXPECT_NEAR(qGray(shown(shape)->image.pixel(77, 33)), 127, 20);
}

// Anybody in the class can place as many as he likes.
TEST_F(Pictures, keepWithinTheirBudget)
{
    // At full size one picture takes 300 * 300 * 4 = 360000 bytes, so eight need 2.88 million and
    // this budget of 1048576 holds two. They all have to be shown, so some must be coarser.
    constexpr qint64 budget = 1 << 20;
    context->dicBitmaps =
        std::make_shared<PictureCache>(time, web, QUrl(), std::make_unique<TurnWorker>(time), budget);
    const QPointF corner(300, 300);
    const auto bytes = [](const ShapePtr& shape) { return shown(shape)->image.sizeInBytes(); };
    std::vector<ShapePtr> shapes;
    for (int i = 0; i < 8; ++i)
        shapes.push_back(place(QString("https://a.example/%1.png").arg(i), {0, 0}, corner));
    const QByteArray large = file(QImage(300, 300, QImage::Format_RGB32), "PNG");
    arrives(large);
    time.advance(1s); // they come a few at a time
    qint64 total = 0;
    for (const ShapePtr& shape : shapes) {
        ASSERT_NE(shown(shape), nullptr);
        total += bytes(shape);
    }
    EXPECT_LE(total, budget);

    const qint64 sharp = bytes(shapes.front());
    // Canvas and vector both own the shapes, so both must let go before their pictures count as
    // unseen.
    canvas->removeChildren();
    shapes.clear();
    const ShapePtr next = place("https://a.example/next.png", {0, 0}, corner);
    arrives(large);
    EXPECT_EQ(bytes(next), sharp) << "those that nobody sees any more make room";
}

TEST_F(Pictures, areLeftOutWhenTheirFileWouldExhaustTheMemory)
{
    struct Case
    {
        const char* name;
        QByteArray file;
        bool isShown;
    };
    constexpr int plain = 0xC0, inPasses = 0xC2;
    // What counts is the memory needed to decode, not the length of the file. Row by row even a
    // side of 8000 is fine, while a picture in passes must be held as a whole, and 6000 * 6000
    // pixels in three colours are 108 million values. The drawings come under a .jpg address too,
    // so the ending does not decide.
    for (const Case& one : {Case{"large, row by row", photograph(plain, 8000, 3), true},
                            {"as small as most, in passes", photograph(inPasses, 400, 3), true},
                            {"large, in passes", photograph(inPasses, 6000, 3), false},
                            {"large, one colour after the other", photograph(plain, 6000, 1), false},
                            {"a drawing", packedDrawing(3500), true},
                            {"a large drawing", packedDrawing(4500), false}}) {
        const QString address = QString("https://a.example/%1.jpg").arg(one.name);
        const ShapePtr shape = place(address);
        arrives(one.file);
        EXPECT_EQ(shown(shape) != nullptr, one.isShown) << one.name;
    }
}

TEST_F(Pictures, inBitmapsAreThoseThatOthersSee)
{
    const QByteArray whole = file(twoPixels(), "BMP");
    // Offset 22 holds the height, and four bytes of 0xFF make it -1: one row, stored from the top
    // down.
    const QByteArray fromTheTop = QByteArray(whole).replace(22, 4, bytes({0xFF, 0xFF, 0xFF, 0xFF}));
    const struct
    {
        const char* name;
        QByteArray file;
        bool isShown;
    } rows[] = {{"whole.bmp", whole, true},
                {"cut.bmp", whole.chopped(1), false},
                {"top.bmp", fromTheTop, false},
                {"no-bitmap.bmp", file(twoPixels(), "PNG"), true}};
    for (const auto& row : rows) {
        const ShapePtr shape = place(QString("https://a.example/%1").arg(row.name));
        arrives(row.file);
        // Has to stop the test here, since the next line reads through the pointer of those that
        // are shown.
        ASSERT_EQ(shown(shape) != nullptr, row.isShown) << row.name;
        EXPECT_TRUE(!row.isShown || shown(shape)->image.pixel(0, 0) == 0xFFFF0000) << row.name;
    }
}

TEST_F(Pictures, areTurnedAsTheirCameraSaysUnlessTheirBoxWasMadeWithoutThat)
{
    QImage stored(40, 30, QImage::Format_RGB32);
    stored.fill(Qt::red);
    const struct
    {
        // The file holds 40 by 30 and asks to be turned to 30 by 40. A box of 40 by 30 fits the
        // unturned picture, so it stays as stored; a square one fits neither and gets the turned
        // picture.
        QPointF corner;
        QSize shown;
    } rows[] = {{{30, 40}, {30, 40}}, {{40, 30}, {40, 30}}, {{35, 35}, {30, 40}}};
    for (const auto& [corner, expected] : rows) {
        const ShapePtr shape = place(QString("https://a.example/%1.jpg").arg(corner.x()), {}, corner);
        arrives(onItsSide(stored));
        ASSERT_NE(shown(shape), nullptr);
        EXPECT_EQ(shown(shape)->image.size(), expected);
    }
}

// Each may be a file of many megabytes, and hosts may be slow.
TEST_F(Pictures, comeAFewAtATime)
{
    for (int i = 0; i < 20; ++i)
        place(QString("https://a.example/%1.png").arg(i));
    EXPECT_LT(asked().size(), 10);
    // Every second answer is no picture, so failures too must make room for those still waiting.
    for (int i = 0; i < 20; ++i)
        arrives(i % 2 ? file(twoPixels(), "PNG") : "no picture");
    QStringList all = asked();
    EXPECT_EQ(all.size(), 20);
    // Returns how many it removed, so 0 means that no address was asked for twice.
    EXPECT_EQ(all.removeDuplicates(), 0);
}

TEST_F(Pictures, areReadAnewWhenTheyAreShownLarger)
{
    // So fast that even the padded file arrives within the latency.
    web.perSecond = qint64(1) << 40;
    QImage white(1000, 1000, QImage::Format_RGB32);
    white.fill(Qt::white);
    const QByteArray photo = file(white, "PNG");
    const struct
    {
        QString address;
        QByteArray file;
        // A file that is kept serves all four shapes with one request. One that is not kept is
        // fetched for the small shape, for the one of 900, and just once more for the two of 1100,
        // since the 1000 pixels it has are already there.
        size_t requests;
    } rows[] = {{"https://a.example/p.png", photo, 1},
                {"https://a.example/q.png", photo + QByteArray(2 << 20, ' '), 3}}; // too large to be kept
    for (const auto& [address, file, requests] : rows) {
        web.requests.clear();
        const ShapePtr small = place(address, {0, 0}, {100, 100});
        arrives(file);
        EXPECT_EQ(shown(small)->image.width(), 125);
        const ShapePtr large = place(address, {0, 0}, {900, 900});
        EXPECT_NE(shown(large), nullptr) << "a coarse one meanwhile";
        arrives(file);
        EXPECT_EQ(shown(large)->image.width(), 1000);
        EXPECT_EQ(shown(small)->image.width(), 125);
        place(address, {0, 0}, {1100, 1100});
        arrives(file);
        place(address, {0, 0}, {1100, 1100});
        EXPECT_EQ(web.requests.size(), requests) << "the file holds no larger one";
    }
}

TEST_F(Pictures, comeByThemselvesOnceTheirHostIsBack)
{
    const ShapePtr shape = place("https://a.example/p.png");
    arrives({});
    // The host stays unreachable for these minutes, and the pauses between attempts must grow.
    time.advance(5min);
    EXPECT_LT(web.requests.size(), 12u) << "less and less often";
    const size_t before = web.requests.size();
    web.answer = [](const HttpRequest&) { return FakeHttp::page(file(twoPixels(), "PNG")); };
    // Longer than the longest pause there may be, and the first attempt that succeeds must also be
    // the last.
    time.advance(61s);
    EXPECT_NE(shown(shape), nullptr);
    EXPECT_EQ(web.requests.size(), before + 1);
}

TEST_F(Pictures, areNotLoadedAgainAndAgainWhenTheyAreNone)
{
    for (const QByteArray& answer : {"<svg xmlns='http://www.w3.org/2000/svg'/>"_ba, "no picture"_ba}) {
        web.requests.clear();
        const QString address = QString("https://a.example/%1.png").arg(answer.size());
        place(address);
        arrives(answer);
        // Placing it again right after the failure sends nothing, and neither do five minutes of
        // waiting, unlike with a host that cannot be reached. A shape placed after that asks once
        // more.
        EXPECT_EQ(shown(place(address)), nullptr);
        time.advance(5min);
        EXPECT_EQ(web.requests.size(), 1u);
        place(address);
        EXPECT_EQ(web.requests.size(), 2u) << "somebody may have mended it";
        arrives(file(twoPixels(), "PNG"));
    }
}

TEST_F(Pictures, waitForNoHostButTheirOwn)
{
    const struct
    {
        const char* why;
        int hosts;
        // One dead host must not hold up others for more than a second. Thirty silent ones may
        // take up the places for a while, but have to give them up within about a minute.
        Scheduler::Duration patience;
    } rows[] = {{"a dead host", 1, 1s}, {"hosts that drip", 30, 61s}};
    for (const auto& row : rows) {
        web.answer = [&](const HttpRequest& request) {
            const bool isGood = request.url.host() == u"good.example";
            // No value means that no reply comes at all, so the request stays open.
            return isGood ? std::optional(FakeHttp::page(file(twoPixels(), "PNG"))) : std::nullopt;
        };
        const ShapePtr good = place(QString("https://good.example/%1.png").arg(row.hosts));
        for (int i = 0; i < 30; ++i)
            place(QString("https://%1.example/%2.png").arg(i % row.hosts).arg(i + row.hosts));
        time.advance(row.patience);
        EXPECT_NE(shown(good), nullptr) << row.why;
    }
}

TEST_F(Pictures, onlyWebAddressesAreFollowed)
{
    for (const char* address :
         {"file:///etc/passwd", "qrc:/pictures/logoClass1.svg", "ftp://a.example/p.png", "http:///p.png",
          "data:image/png;base64,AAAA", "", "https://a.example/show.swf"})
        place(address);
    EXPECT_EQ(asked(), QStringList());
    const auto* name = std::get_if<display::Label>(&place("https://a.example/show.swf")->drawing().back());
    EXPECT_EQ(name ? name->text : QString(), "show.swf")
        << "a movie is never loaded, but one sees which it is";
    // A relative address is joined to the base address given to the cache. The list holds this one
    // alone, so none of the addresses above was requested.
    place("slides/p.png");
    EXPECT_EQ(asked(), QStringList("https://content.example/files/slides/p.png"));
}

TEST_F(Pictures, stampsGoByTheirRatioField)
{
    // The type just says that it is a stamp; which one is read from the ratio field and then
    // replaces the type in the record.
    const ShapePtr stamp = add({"winkSmiley", {0, 0}, {150, 140}, "sadSmiley"});
    EXPECT_EQ(stamp->shapeInfo->shapeType, "sadSmiley");
    ASSERT_EQ(stamp->children().back()->name(), "picture") << "it covers the frame";
    const auto& picture = std::get<display::Picture>(stamp->children().back()->drawing()[0]);
    EXPECT_EQ(picture.image, IPadEmbededIcon::image("logoClass7"));
    // Two null images are equal, so without this the comparison above could pass with no picture
    // at all.
    EXPECT_FALSE(picture.image.isNull());
    EXPECT_EQ(picture.box, QRectF(-75, -70, 150, 140));
    EXPECT_TRUE(add({"oddSmiley", {0, 0}, {9, 9}, "../x"})->drawing().empty());
}

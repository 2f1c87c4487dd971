/*
 * Checks how single records turn into shapes on the board: their look, their order, their groups,
 * their growth and the pictures and texts in them. Most tests write a few records, move a
 * PastBoard to certain times and compare either pixels or the names of the shapes from bottom to
 * top. The test of long texts leaves the board out and feeds RecordedShapes directly, so that it
 * can choose the scheduler.
 */
#include "tests/recording/board/pastboard.h"
#include "tests/support/busytime.h"

#include <QBuffer>
#include <QPainter>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// The image need not begin at the board's corner. toImage reports where the board's origin lies in
// it, and adding that turns a point of the board into a pixel.
QColor colourAt(const PastBoard& past, QPoint point)
{
    QPoint origin;
    const QImage image = display::toImage(*past.canvas(), 1, &origin);
    return image.pixelColor(point + origin);
}

QByteArray record(const QByteArray& attributes, const QByteArray& content = {})
{
    // The time and the place are already set, so the attributes passed in must not contain t, cx
    // or cy again: XML forbids an attribute that appears twice.
    return "<s t=\"0\" cx=\"100\" cy=\"100\" " + attributes + ">" + content + "</s>";
}

PastBoard showing(const QByteArray& records) { return PastBoard("<t>" + records + "</t>"); }

// What each kind shows at some points that tell it from the others.
TEST(RecordedShapes, lookAsTheyWereDrawn)
{
    const QColor white = Qt::white, red = Qt::red, blue = Qt::blue;
    // Around the place (100, 100) this box reaches from (70, 80) to (130, 120), so (70, 90) is on
    // its outline and (72, 82) just inside a corner, where an ellipse leaves the ground free.
    const QByteArray box = "w=\"60\" h=\"40\" sx=\"-30\" sy=\"-20\" lc=\"255\" fc=\"16711680\" ls=\"4\" ";
    // This way runs from (70, 80) to (130, 80) and (130, 120). Filled, it covers (120, 90) but not
    // (80, 110), and (130, 100) lies on its last line.
    const QByteArray way = "p=\"1,2,2\" l=\"-30,-20,30,-20,30,20\" lc=\"255\" fc=\"16711680\" ls=\"4\" ";
    // White shapes are laid over a blue box, since on the white board they would look like
    // nothing. The highlighter's 204 is a fifth of blue over white, 255 * 0.8, and the text box's
    // 77 is black at seven tenths, 255 * 0.3. Turned by 90 degrees, the box reaches from (80, 70)
    // to (120, 130), so (100, 125) is now inside and (125, 100) outside.
    const struct
    {
        const char* why;
        QByteArray record;
        std::vector<std::pair<QPoint, QColor>> points;
    } rows[] = {
        {"a box is filled and outlined",
         record("s=\"rectangle\" " + box),
         {{{100, 100}, red}, {{70, 90}, blue}}},
        {"an ellipse leaves the corners free",
         record("s=\"ellipse\" " + box),
         {{{100, 100}, red}, {{72, 82}, white}}},
        {"without colours nothing shows",
         record("s=\"rectangle\" w=\"60\" h=\"40\""),
         {{{100, 100}, white}, {{130, 120}, white}}},
        {"an empty colour is none",
         record("s=\"rectangle\" w=\"60\" h=\"40\" lc=\"\" fc=\"\""),
         {{{110, 110}, white}, {{130, 120}, white}}},
        {"-1 is white",
         "<s s=\"rectangle\" t=\"0\" w=\"200\" h=\"200\" fc=\"255\"/>" +
             record("s=\"rectangle\" n=\"b\" w=\"20\" h=\"20\" fc=\"-1\""),
         {{{110, 110}, white}, {{50, 50}, blue}}},
        {"an outline is filled",
         record("s=\"triangle\" " + way),
         {{{120, 90}, red}, {{130, 100}, blue}, {{80, 110}, white}}},
        {"a hexagon shows, too", record("s=\"hexagon\" " + way), {{{120, 90}, red}}},
        {"a stroke is never filled", record("s=\"fh\" " + way), {{{120, 90}, white}, {{130, 100}, blue}}},
        {"an eraser is white",
         "<s s=\"rectangle\" t=\"0\" w=\"200\" h=\"200\" fc=\"255\"/>" +
             record("s=\"eraser\" n=\"e\" " + way),
         {{{130, 100}, white}, {{120, 90}, blue}}},
        {"a highlighter shines through", record("s=\"hl\" " + way), {{{130, 100}, QColor(204, 204, 255)}}},
        {"it turns about its place",
         record("s=\"rectangle\" r=\"90\" " + box),
         {{{100, 125}, red}, {{125, 100}, white}}},
        {"graph paper has stronger lines", record("s=\"graph\" w=\"60\" h=\"60\""), {{{102, 102}, white}}},
        {"a text box has its ground",
         record("s=\"textLanguage\" w=\"60\" h=\"40\" fc=\"0\"", "Hi"),
         {{{72, 82}, QColor(77, 77, 77)}}},
        {"an unknown kind shows nothing", record("s=\"wedge\" " + box), {{{100, 100}, white}}},
        {"a stamp that nobody knows neither", record("s=\"smiley\" src=\"x\" " + box), {{{100, 100}, white}}},
    };
    for (const auto& row : rows) {
        PastBoard past = showing(row.record);
        past.goTo(0);
        for (const auto& [point, colour] : row.points) {
            const QColor found = colourAt(past, point);
            // The differences of the three channels are added up, and 6 in all is allowed for
            // rounding when colours are mixed.
            EXPECT_LE(std::abs(found.red() - colour.red()) + std::abs(found.green() - colour.green()) +
                          std::abs(found.blue() - colour.blue()),
                      6)
                << row.why << ": " << found.name().toStdString() << " at " << point.x() << ' ' << point.y();
        }
    }
}

TEST(RecordedShapes, showFormattedTextHoweverItIsWritten)
{
    const QByteArray box = "s=\"text\" w=\"200\" h=\"60\" sx=\"-90\" sy=\"-30\"";
    const QByteArray text = R"(<TextFlow fontSize="40" direction="rtl"><p>Hi</p></TextFlow>)";
    QImage images[2];
    for (const bool isEscaped : {false, true}) {
        // The formatted text is once a child element of the record and once escaped as plain
        // characters. Both must be recognised as the same text and give the same image.
        PastBoard past = showing(record(box, isEscaped ? QString(text).toHtmlEscaped().toUtf8() : text));
        past.goTo(0);
        images[isEscaped] = display::toImage(*past.canvas());
    }
    EXPECT_EQ(images[0], images[1]);
}

// Who had the pen for a moment can have left hundreds of them.
TEST(RecordedShapes, layOutLongTextsAFewAtATime)
{
    FakePlatform host;
    PictureCache pictures(host.time, host.http, {}, workerFor(host.time), 1 << 20);
    const recording::PictureSources sources{pictures, {}, {}};
    const auto fill = [&](display::Node& canvas, Scheduler& time) {
        // The two empty nodes stand for the ground and the pointers, between which the shapes of a
        // board lie.
        canvas.setChildren({std::make_shared<display::Node>(), std::make_shared<display::Node>()});
        // This object is gone when fill returns, yet the busy canvas is completed afterwards, so
        // the work that is put off must not depend on it.
        recording::RecordedShapes shapes(canvas, sources, time);
        for (int i = 0; i < 20; ++i) {
            const auto text = u"<s s=\"%1\" n=\"%2\" cx=\"100\" cy=\"%3\" w=\"90\" h=\"20\">long</s>"_s;
            const QString kind = i % 2 ? u"text"_s : u"textLanguage"_s;
            shapes.apply(recording::EventRecord(*XmlNode::read(text.arg(kind).arg(i).arg(30 * i).toUtf8())));
        }
        shapes.show();
    };
    const auto picture = [](const display::Node& canvas) {
        QImage image(300, 700, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::white);
        QPainter painter(&image);
        display::paint(painter, canvas, QRectF(image.rect()));
        return image;
    };
    BusyTime time;
    const auto calm = std::make_shared<display::Node>(), busy = std::make_shared<display::Node>();
    // This scheduler is never advanced, so the calm canvas has to be complete without any later
    // turn.
    fill(*calm, host.time);
    fill(*busy, time);
    // If the pictures were equal here, nothing would have been put off and the rest of the test
    // would prove nothing.
    EXPECT_FALSE(picture(*busy) == picture(*calm));
    // There are twenty texts, so at least one has to be finished in each turn on average.
    for (int turn = 0; turn < 20; ++turn)
        time.runTurn();
    EXPECT_TRUE(picture(*busy) == picture(*calm));
}

// As in the class. From right to left the sum would stand at the other side, and backwards.
TEST(RecordedShapes, showASumFromLeftToRightWhateverStandsAboveIt)
{
    for (const char* first : {"Sum", "\u05d7\u05d9\u05d1\u05d5\u05e8"}) {
        // The mark ~*~ separates the lines. The box is centred on (100, 100) and reaches from 10
        // to 190 across and from 60 to 140 down.
        PastBoard past = showing(record("s=\"textLanguage\" w=\"180\" h=\"80\" fc=\"16777215\" lc=\"0\"",
                                        first + QByteArray("~*~5 - 3 = 2")));
        past.goTo(0);
        QPoint origin;
        const QImage image = display::toImage(*past.canvas(), 1, &origin);
        int left = 0, right = 0; // pixels with letters, of both halves
        // The range stays clear of the box's black outline, which would otherwise count as
        // letters.
        for (int x = 20; x < 180; ++x) {
            for (int y = 65; y < 135; ++y)
                (x < 100 ? left : right) += image.pixelColor(origin + QPoint(x, y)).lightness() < 128;
        }
        EXPECT_GT(left, 50) << first;
        // Both lines have to stay in the left half, the Hebrew one as well.
        EXPECT_EQ(right, 0) << first;
    }
}

// Flags take many times as long as letters.
TEST(RecordedShapes, endAPlainTextWhereTheClassDid)
{
    const QByteArray attributes = "s=\"textLanguage\" w=\"30\" h=\"80\" fc=\"16777215\" lc=\"0\"";
    // Each sign is repeated 6000 times, more than either limit, so the count shows where the text
    // was cut. A flag consists of two code points that must stay together to be counted.
    for (const auto& [sign, most] : {std::pair("a ", 5000), {"\U0001F1E9\U0001F1EA", 300}}) {
        PastBoard past = showing(record(attributes, QByteArray(sign).repeated(6000)));
        past.goTo(0);
        EXPECT_NEAR(past.canvas()->describe().count(QString::fromUtf8(sign)), most, 50) << sign;
    }
}

TEST(RecordedShapes, areReplacedAndRemovedByName)
{
    PastBoard past =
        showing(R"(<s s="rectangle" n="a" t="1"/><s s="ellipse" n="b" t="2"/><s s="line" n="a" t="3"/>
        <s s="ellipse" n="b" d="" t="4"/><s s="textLanguage" n="c" t="5">one~*~two~#~b</s>
        <s s="textLanguage" n="c" t="6"> ~#~b</s>)");
    // A new record with a known name replaces the shape and lies on top, so at 3 ms a comes after
    // b. An attribute d removes the shape even when it is empty, and so does a text with nothing
    // but a space before its ~#~ at 6 ms.
    const std::pair<int, QStringList> expected[] = {
        {2, {u"a"_s, u"b"_s}}, {3, {u"b"_s, u"a"_s}}, {4, {u"a"_s}}, {5, {u"a"_s, u"c"_s}}, {6, {u"a"_s}}};
    for (const auto& [time, names] : expected) {
        past.goTo(time);
        EXPECT_EQ(past.shapes(), names) << time;
    }
}

TEST(RecordedShapes, lieInTheirGroup)
{
    PastBoard past = showing(R"(<s s="rectangle" n="a" g="G" t="1"/><s s="group" n="G" cx="100" t="2"/>
        <s s="rectangle" n="a" g="G" t="3"/><s s="ellipse" n="b" g="G" t="3"/><s s="line" n="c" t="3"/>
        <s s="group" n="G" cx="300" t="4"/><s s="rectangle" n="a" g="n" t="5"/><s s="group" n="G" d="1" t="6"/>)");
    // A shape whose group does not exist is not shown on the board itself either. It appears only
    // because it is recorded again at 3 ms, after the group.
    past.goTo(1); // there is no group yet
    EXPECT_EQ(past.shapes(), QStringList());
    past.goTo(3);
    EXPECT_EQ(past.shapes(), QStringList({u"G"_s, u"c"_s}));
    past.goTo(4); // a group that is moved takes its members along
    EXPECT_EQ(past.shapes(), QStringList({u"c"_s, u"G"_s}));
    EXPECT_EQ(past.shape(u"G"_s)->childCount(), 2);
    EXPECT_EQ(past.shape(u"G"_s)->position().x(), 300);
    // The group name "n" stands for no group, so a leaves G and lies on top of the board.
    past.goTo(5);
    EXPECT_EQ(past.shapes(), QStringList({u"c"_s, u"G"_s, u"a"_s}));
    // Removing the group removes b with it, while a has left and stays.
    past.goTo(6);
    EXPECT_EQ(past.shapes(), QStringList({u"c"_s, u"a"_s}));
    // Replaying up to 4 ms brings back the group with both members, including the a that had left
    // it later.
    past.goBackTo(4);
    EXPECT_EQ(past.shape(u"G"_s)->childCount(), 2);
}

TEST(RecordedShapes, keepTheirPlaceInThePile)
{
    PastBoard past =
        showing(R"(<s s="rectangle" n="a" i="1" t="1"/><s s="textLanguage" n="b" i="2" t="1">on it</s>
        <s s="line" n="c" t="1"/><s s="rectangle" n="a" i="1" cx="50" t="2"/>
        <s s="textLanguage" n="b" i="2" t="3">moved</s><s s="rectangle" n="a" i="1" d="1" t="4"/>
        <s s="rectangle" n="a" i="1" t="5"/><s s="rectangle" n="a" i="4" t="6"/>
        <s s="textLanguage" n="b" t="7">nobody knows where</s><s s="line" n="c" i="3" cx="9" t="8"/>)");
    // The attribute i gives the place in the pile. With it, a returns to the bottom at 5 ms and
    // moves above c with 4 at 6 ms. Without it, b goes to the top at 7 ms. At 8 ms c gets 3 and so
    // stays below a, which has 4.
    const std::pair<int, QStringList> expected[] = {
        {1, {u"a"_s, u"b"_s, u"c"_s}}, {2, {u"a"_s, u"b"_s, u"c"_s}}, {3, {u"a"_s, u"b"_s, u"c"_s}},
        {4, {u"b"_s, u"c"_s}},         {5, {u"a"_s, u"b"_s, u"c"_s}}, {6, {u"b"_s, u"c"_s, u"a"_s}},
        {7, {u"c"_s, u"a"_s, u"b"_s}}, {8, {u"c"_s, u"a"_s, u"b"_s}}};
    for (const auto& [time, names] : expected) {
        past.goTo(time);
        EXPECT_EQ(past.shapes(), names) << time;
    }
    // Opening the tab anew for every moment must give the same order as playing through.
    for (const auto& [time, names] : expected) {
        past.goBackTo(time);
        EXPECT_EQ(past.shapes(), names) << time;
    }
}

TEST(RecordedShapes, growWhileTheyAreDrawn)
{
    PastBoard past = showing(R"(<s s="freehand" a="m" n="x" sx="1" sy="1" t="0"/>
        <s s="freehand" a="f" n="f" sx="10" sy="10" lc="255" ls="4" t="1"/><s s="freehand" a="m" n="f" sx="50" sy="10" t="2"/>
        <s s="freehand" a="m" n="f" sx="50" sy="50" t="3"/><s s="fh" n="f" cx="30" cy="30" lc="255" p="1,2" l="-20,-20,20,-20" t="4"/>
        <s s="freehand" a="m" n="f" sx="90" sy="50" t="5"/>)");
    past.goTo(0); // what has no beginning shows nothing
    EXPECT_EQ(past.shapes(), QStringList());
    // The stroke runs from (10, 10) to (50, 10) by now, and its way down to (50, 50) comes only
    // with the next record.
    past.goTo(2);
    EXPECT_EQ(colourAt(past, {30, 10}), QColor(Qt::blue));
    EXPECT_EQ(colourAt(past, {50, 30}), QColor(Qt::white));
    past.goTo(3);
    EXPECT_EQ(colourAt(past, {50, 30}), QColor(Qt::blue));
    // The finished stroke at 4 ms replaces the growing one and has only the line from (10, 10) to
    // (50, 10). The move that comes late, at 5 ms, must not bring the old way back or lengthen the
    // new one.
    past.goTo(5); // the finished stroke is what counts
    EXPECT_EQ(colourAt(past, {30, 10}), QColor(Qt::blue));
    EXPECT_EQ(colourAt(past, {50, 30}), QColor(Qt::white));
}

TEST(RecordedShapes, showPicturesOfTheRecordingOnly)
{
    PastBoard past = showing(R"(<s s="content" n="a" src1="a.png" w="40" h="40" t="0"/>
        <s s="content" n="b" src1="x.png\y.JPEG" cx="100" w="40" h="40" t="0"/>
        <s s="content" n="c" src1="../film.swf" cx="200" w="40" h="40" t="0"/>)");
    past.host.http.answer = [](const HttpRequest& request) -> std::optional<HttpReply> {
        QImage image(8, 8, QImage::Format_RGB32);
        // The backslash has to become a slash, and the last ending decides on the jpg address,
        // whether in capitals or not. Only then does b turn blue.
        image.fill(request.url.path() == "/jpg/x.png/y.JPEG"_L1 ? Qt::blue : Qt::red);
        QBuffer file;
        image.save(&file, "PNG");
        return FakeHttp::page(file.data());
    };
    past.goTo(0);
    EXPECT_EQ(colourAt(past, {20, 20}), QColor(Qt::white));
    EXPECT_NE(colourAt(past, {0, 20}), QColor(Qt::white)); // its place is marked
    past.host.time.advance(1s);
    EXPECT_EQ(colourAt(past, {20, 20}), QColor(Qt::red));
    EXPECT_EQ(colourAt(past, {120, 20}), QColor(Qt::blue));
    EXPECT_EQ(colourAt(past, {220, 20}), QColor(Qt::white));
    // The film is not requested at all, so two requests are left for three records.
    EXPECT_EQ(past.host.http.requests.size(), 2u);
}

} // namespace

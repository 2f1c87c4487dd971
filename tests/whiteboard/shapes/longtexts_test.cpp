/*
 * Puts many texts, or one in many scripts, on a board and runs a BusyTime turn by turn, while the
 * description of the canvas tells which texts are still placeholders. Painting is part of the
 * procedure, since texts that were never painted are expected to keep waiting.
 */
#include "tests/support/busytime.h"
#include "tests/whiteboard/shapes/samples.h"

#include "display/painting.h"

#include <QPainter>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

// Hundreds of them would stop everybody's client for seconds.
TEST(LongTexts, areLaidOutAFewAtATimeWhereSomebodySeesThem)
{
    const auto fill = [](Board& board) {
        // The first ten start between 0 and 360 and fit the 500 pixels of the picture; the others
        // start at 5400 or lower, out of sight. Both text types take turns.
        for (int i = 0; i < 20; ++i) {
            const double down = i < 10 ? 40. * i : 5000 + 40. * i;
            const QString type = i % 2 ? u"text"_s : u"textLanguage"_s;
            board.context->addingFromFso = true;
            board.add({type, {0, down}, {200, down + 30}, i % 2 ? u"<p><span>long</span></p>"_s : u"long"_s});
        }
    };
    const auto waiting = [](const Board& board) {
        return board.canvas->describe().count(u"place for a text"_s);
    };
    const auto picture = [](const Board& board) {
        QImage image(300, 500, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::white);
        QPainter painter(&image);
        display::paint(painter, *board.canvas, QRectF(image.rect()));
        return image;
    };
    BusyTime time;
    Board calm, busy;
    // Must be replaced before the board is filled, so that the texts meet the slow clock; the calm
    // board keeps its own and serves as the model.
    busy.context = std::make_shared<ShapeContext>(time);
    fill(calm);
    fill(busy);
    ASSERT_GT(waiting(busy), 15);
    busy.pointer.press({100, 390}, true);
    busy.pointer.release({100, 390}, true);
    EXPECT_FALSE(busy.context->textBeingEdited) << "what is written there now would replace the text";

    picture(busy);
    const auto before = waiting(busy);
    time.runTurn();
    time.runTurn();
    // Two turns have done some of the work, yet no placeholder may go before its visible
    // neighbours can.
    EXPECT_EQ(waiting(busy), before) << "all that can be seen is shown together";
    for (int turn = 0; turn < 20; ++turn)
        time.runTurn();
    EXPECT_EQ(waiting(busy), 10) << "nobody sees these";
    EXPECT_TRUE(picture(busy) == picture(calm));
}

// To find a font for each of them takes longer than to lay the text out.
TEST(LongTexts, findTheFontsForManyScriptsInTurns)
{
    BusyTime time;
    Board board;
    board.context = std::make_shared<ShapeContext>(time);
    board.context->addingFromFso = true;
    const QString hello = u"Hello, Γειά, Привет, Բարև, שלום, مرحبا, नमस्ते, হ্যালো, สวัสดี, გამარჯობა"_s;
    board.add({u"text"_s, {0, 0}, {200, 30}, u"<p>%1</p>"_s.arg(hello)});
    const auto isWaiting = [&board] { return board.canvas->describe().contains(u"place for a text"_s); };
    EXPECT_TRUE(isWaiting());
    int turns = 0;
    // The limit ends the loop even if the text never comes.
    for (; isWaiting() && turns < 20; ++turns) {
        display::toImage(*board.canvas);
        time.runTurn();
    }
    EXPECT_GT(turns, 2);
    EXPECT_TRUE(board.canvas->describe().contains(hello));
}

/*
 * Presses, drags and types on one editable text node through a pointer dispatcher and a keyboard
 * that share its root, then checks caret, selection and focus. The fixture lays the text out
 * before any test asks letter() for a place, because the points pressed come from the editor's own
 * caret rectangles.
 */
#include "text/markup.h"
#include "text/textnode.h"

#include "display/painting.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace text;

namespace {

struct Box : testing::Test
{
    display::NodePtr root = std::make_shared<display::Node>(u"board"_s);
    std::shared_ptr<TextNode> box = std::make_shared<TextNode>(u"box"_s);
    display::PointerDispatcher finger{root};
    display::Keyboard keyboard{root};

    Box()
    {
        box->document().setFlow(readOrPlain(u"one two three"_s));
        box->document().setWidth(300);
        box->setPosition({50, 50});
        box->refresh();
        root->add(box);
    }
    // The caret is measured inside the node, so the node's position is added to get the point on
    // the root that the dispatcher expects.
    QPointF letter(int position) { return box->editor().caret(position).center() + box->position(); }
};

} // namespace

TEST_F(Box, takesCaretAndKeysWhereItIsPressed)
{
    EXPECT_FALSE(finger.press(letter(5), true)); // goes on to the shape that holds the text
    box->setEditable(true);
    EXPECT_TRUE(finger.press(letter(5), true));
    finger.release(letter(5), true);
    EXPECT_EQ(keyboard.textInput(), box.get());
    keyboard.press(Qt::Key_X, u"x"_s, {});
    // Caret 5 stands behind "one t", so the x lands between t and w.
    EXPECT_EQ(plainText(box->document().flow()), u"one txwo three"_s);
}

TEST_F(Box, selectsUnderTheFinger)
{
    box->setEditable(true);
    finger.press(letter(4), true);
    finger.move(letter(7), true);
    finger.release(letter(7), true);
    EXPECT_EQ(box->editor().anchor(), 4);
    EXPECT_EQ(box->editor().position(), 7);
    finger.press(letter(9), true);
    finger.release(letter(9), true);
    EXPECT_FALSE(box->editor().hasSelection());
    finger.press(letter(9), true); // again at the same letter: the whole word
    finger.release(letter(9), true);
    // "three" begins behind the eight characters of "one two " and ends at 13.
    EXPECT_EQ(box->editor().anchor(), 8);
    EXPECT_EQ(box->editor().position(), 13);
}

TEST_F(Box, showsItsCaretOnlyWithTheFocus)
{
    const auto picture = [&] { return display::toImage(*root); };
    box->setEditable(true);
    const QImage resting = picture();
    display::takeFocus(*box);
    EXPECT_NE(picture(), resting);
    keyboard.focus(nullptr);
    EXPECT_EQ(picture(), resting);
}

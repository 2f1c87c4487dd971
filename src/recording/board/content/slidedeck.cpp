/*
 * Reads a deck from XML and turns a recorded action into a place, and a place into a frame of the
 * slide's film. read() gathers the slides with the frames of their clicks; after() and frameOf()
 * then work on these lists without changing the deck. after() also works on an empty deck, where
 * it trusts the step count in the action. Places count slides from 0 and hold the number of steps
 * already played.
 */
#include "recording/board/content/slidedeck.h"

#include "base/numbers.h"
#include "base/writing.h"
#include "net/xml.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

// Text that is no number, zero, negative or above 5000 gives the fallback: 6000 with a fallback of
// 720 becomes 720, while 5000 is kept.
double lengthOf(const XmlNode& node, double otherwise)
{
    constexpr double longest = 5000;
    const double length = readNumber(node.text()).value_or(0);
    return length > 0 && length <= longest ? length : otherwise;
}

// The element around the animations may tell of a first one itself. From then on, in this slide and in all
// later ones, an animation in the first frame is nothing special any more.
void readSteps(const XmlNode& animations, SlideDeck::Slide& slide, bool& tellsItself)
{
    const auto isClicked = [](const XmlNode& node) { return node.attribute("onclick") == "true"_L1; };
    const auto isFirst = [](const XmlNode& node) { return node.attribute("frame") == "1"_L1; };
    if (animations.hasAttribute("onclick")) {
        tellsItself = true;
        if (isFirst(animations) && isClicked(animations))
            slide.steps.push_back(1);
        else
            slide.playsAtOnce = true;
    }
    // Steps keep the order of the document, and place.step later counts along that order.
    for (const XmlNode& animation : animations.children("animation")) {
        if (isClicked(animation))
            slide.steps.push_back(std::clamp(readInt(animation.attribute("frame")), 0, SlideDeck::most));
        else if (!tellsItself && isFirst(animation))
            slide.playsAtOnce = true;
    }
}

} // namespace

std::optional<SlideDeck> SlideDeck::read(const QByteArray& document)
{
    const auto root = XmlNode::read(document);
    if (!root)
        return {};
    SlideDeck deck;
    bool tellsItself = false;
    for (const XmlNode& node : root->child("slides").children("slide")) {
        if (deck.slides.empty())
            deck.size = {lengthOf(node.child("width"), 720), lengthOf(node.child("height"), 540)};
        Slide slide{.id = readInt(node.attribute("id", node.attribute("index"))),
                    .title = readName(node.descendant("title").text().simplified()),
                    .path = node.descendant("fileurl").text().trimmed(),
                    .totalFrames = readInt(node.descendant("totalframes").text())};
        readSteps(node.descendant("animations"), slide, tellsItself);
        deck.slides.push_back(std::move(slide));
    }
    return deck.slides.empty() ? std::nullopt : std::optional(std::move(deck));
}

const SlideDeck::Slide* SlideDeck::find(int slide) const
{
    return slide >= 0 && size_t(slide) < slides.size() ? &slides[size_t(slide)] : nullptr;
}

SlideDeck::Place SlideDeck::after(const Action& action) const
{
    // An empty deck sets no bound but most, so a move can be followed before the deck is read:
    // from slide 4, step 2 of 2, "n" leads to slide 5, step 0.
    const int last = slides.empty() ? most : int(slides.size()) - 1;
    const int slide = std::clamp(action.from.slide, 0, last), step = std::clamp(action.from.step, 0, most);
    const auto countOf = [this](int other) { return find(other) ? int(find(other)->steps.size()) : 0; };
    if (action.way == "n"_L1) {
        if (step < std::max(action.steps, countOf(slide)))
            return {slide, step + 1};
        // At the end of the last slide the place comes back unchanged, which tells
        // SlideLoadContainer::beyond() to stop.
        return slide < last ? Place{slide + 1, 0} : Place{slide, step};
    }
    if (action.way == "p"_L1) {
        if (step > 0)
            return {slide, step - 1};
        // Going back enters the previous slide with all its steps played; before the first slide
        // there is just its beginning.
        return slide > 0 ? Place{slide - 1, countOf(slide - 1)} : Place();
    }
    return {slide, 0};
}

// Where a step begins its predecessor has ended.
int SlideDeck::frameOf(const Place& place) const
{
    const Slide* const slide = find(place.slide);
    if (!slide || place.step <= 0 || slide->steps.empty())
        return 1;
    // With steps {1, 20, 45}, place.step 2 takes the 20 and gives frame 21; place.step 9 is cut to
    // 3 and gives 46. A step in frame 1 has nothing before it and stays at 1.
    const size_t last = std::min(size_t(place.step), slide->steps.size()) - 1;
    return slide->steps[last] == 1 ? 1 : slide->steps[last] + 1;
}

} // namespace recording

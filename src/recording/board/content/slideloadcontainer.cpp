/*
 * Keeps the last recorded action and, in show(), turns it into a place in the deck and a film at
 * the right frame. The deck is fetched when show() finds m_triesAgain set; until then the slide
 * number is worked out from the action alone. A place the user chose goes before the recorded one
 * until the next slideChange. The films used last stay in m_slides with the current one in front,
 * and loading state, sound, link tip and problem are asked of that front one.
 */
#include "recording/board/content/slideloadcontainer.h"

#include "recording/board/content/contentaddress.h"
#include "shell/addresses.h"
#include "shell/texts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr RetryRule threeTimes{.tries = 3};
constexpr size_t keptSlides = 10; // whoever comes back to one of them sees it at once

template <class Source> // a tab or a record
SlideDeck::Action actionOf(const Source& source)
{
    // The order follows the fields of Action: the place where the move began, the number of steps,
    // then the way.
    return {{source.whole("sn"), source.whole("an")}, source.whole("ac"), source.text("nt")};
}

// "host=http://bucket/ …": the slides of that time have moved from their hosts into a cloud.
PlayerSettings olderSettings(const Playback& playback, const Tab& tab)
{
    PlayerSettings settings = playerSettings(playback, contentAddress(tab.source));
    const QString moved = playback.platform.settings.text(u"slideStorage"_s);
    // Rows are parted by spaces and cut at their first "=", so an address that contains "=" itself
    // stays whole.
    for (const QString& row : moved.split(u' ', Qt::SkipEmptyParts))
        settings.hosts.hosts.push_back({row.section(u'=', 0, 0), row.section(u'=', 1)});
    return settings;
}

// What a slide that can't be played is called.
void drawTitle(display::Node& node, QSizeF size, const QString& title)
{
    QPainterPath sheet;
    sheet.addRect({{}, size});
    QFont font(u"Arial"_s);
    // A height of 540 gives 33 pixels; at 100 it would be 6, so 12 is taken.
    font.setPixelSize(std::max(12, int(size.height() / 16)));
    const QRectF room(size.width() * 0.1, size.height() * 0.42, size.width() * 0.8, size.height() * 0.5);
    node.clearDrawing();
    node.draw(display::Figure{sheet, {}, QColor(Qt::white)});
    node.draw(display::Label{title.left(200), room, font, QColor(0x3A4252)});
}

} // namespace

// m_settings is declared before m_channel and m_request, which are built from it. The bridges hold
// references to m_settings and m_channel, so both must also stay declared before m_slides and
// outlive it. The base path is the playback's address up to its last slash.
SlideLoadContainer::SlideLoadContainer(Playback& playback, const Tab& tab)
    : m_settings(olderSettings(playback, tab)), m_title(tab.name),
      m_support(addresses::support(playback.platform.settings)), m_address(contentAddress(tab.source)),
      m_basePath(playback.address.section(u'/', 0, -2)), m_isScaled(tab.isScaled),
      m_channel(m_settings.scheduler), m_request(m_settings.scheduler, m_settings.http)
{
    m_request.freshKey = u"r"_s;
}

void SlideLoadContainer::open(const Tab& tab) { m_action = actionOf(tab); }

void SlideLoadContainer::apply(const EventRecord& record)
{
    if (record.kind() != "slideChange"_L1)
        return;
    m_action = actionOf(record);
    // The record says where its move began, so the user's own steps since then don't count towards
    // it.
    m_ownPlace.reset();
}

void SlideLoadContainer::show()
{
    // The flag is taken and cleared at once, so one request to try again leads to one attempt.
    const bool triesAgain = std::exchange(m_triesAgain, false);
    if (triesAgain)
        m_ownPlace.reset();
    if (!m_deck) {
        if (triesAgain && !m_isReading)
            LoadSlides();
        m_shownSlide = SlideDeck().after(m_action).slide; // its shapes are there without it
        return;
    }
    // Missing slides are thrown away so that bridgeOf() builds them anew. Without the reset the
    // place would equal m_place and nothing would be shown again.
    if (triesAgain &&
        std::erase_if(m_slides, [](const Shown& shown) { return shown.bridge->isMissing(); }) > 0)
        m_place.reset();
    const SlideDeck::Place place = m_ownPlace.value_or(m_deck->after(m_action));
    // An unchanged place sends nothing to the film, so show() can be called again without
    // restarting an animation.
    if (place != m_place && m_deck->find(place.slide))
        showPlace(place);
}

void SlideLoadContainer::LoadSlides()
{
    // While this is set show() starts no second request. A failed download or an unreadable deck
    // leaves m_deck empty, which problem() then reports.
    m_isReading = true;
    m_request.get(m_address, threeTimes, [this](const HttpReply& reply) {
        m_isReading = false;
        if (reply.ok())
            m_deck = SlideDeck::read(reply.body);
        onChanged();
    });
}

void SlideLoadContainer::showPlace(const SlideDeck::Place& place)
{
    const int frame = m_deck->frameOf(place);
    // Both comparisons need the old m_place, so they come before it is overwritten.
    const bool isOther = !m_place || place.slide != m_place->slide;
    const bool isBack = !isOther && place.step < m_place->step;
    m_place = place;
    SlideMovieBridge& bridge = bridgeOf(place.slide, frame);
    if (isOther)
        bridge.StartSlide(m_isMuted, m_deck->slides[size_t(place.slide)].playsAtOnce, frame);
    else if (isBack)
        bridge.PreviousAnimation(frame, place.slide, m_isMuted, place.step);
    else
        bridge.NextAnimation(frame, place.slide, m_isMuted, place.step - 1);
    // A kept slide that has loaded before raises no SlideLoadDone again, so its picture is put up
    // here.
    if (!bridge.isLoading())
        slideLoaded();
    emit changed();
}

// The next place where something else is to be seen: a picture looks the same at each of its steps.
std::optional<SlideDeck::Place> SlideLoadContainer::beyond(const QString& way) const
{
    if (!m_place)
        return {};
    SlideDeck::Place last = *m_place;
    // On a still picture with 3 steps, going on from step 1 passes steps 2 and 3 and returns the
    // next slide at step 0. On the last slide after() ends up giving the same place, and there is
    // nothing beyond. The 0 leaves the count of steps to the deck.
    for (;;) {
        const SlideDeck::Place next = m_deck->after({last, 0, way});
        if (next == last)
            return {};
        if (hasSteps() || next.slide != m_place->slide)
            return next;
        last = next;
    }
}

void SlideLoadContainer::turnTo(std::optional<SlideDeck::Place> place)
{
    if (!place || !m_deck->find(place->slide))
        return;
    // The place is just noted here; the film moves at the next show().
    m_ownPlace = place;
    onChanged();
}

void SlideLoadContainer::SoundOnOff()
{
    m_isMuted = !m_isMuted;
    // The slides further back aren't told: StartSlide() hands them the current setting when they
    // return to the front.
    if (!m_slides.empty())
        m_slides.front().bridge->SoundOnOff(m_isMuted);
    emit changed();
}

QString SlideLoadContainer::place() const
{
    return m_place ? u"%1 / %2"_s.arg(m_place->slide + 1).arg(m_deck->slides.size()) : QString();
}

double SlideLoadContainer::zoom(QSizeF view) const
{
    constexpr double controls = 48; // above the slide, and as much below it
    // A view 1000 high leaves 904 for the slide. The lower bound of 1 keeps the height positive in
    // a very low view.
    return TabContent::zoom({view.width(), std::max(1.0, view.height() - 2 * controls)});
}

SlideMovieBridge& SlideLoadContainer::bridgeOf(int slide, int frame)
{
    const auto known = std::find_if(m_slides.begin(), m_slides.end(),
                                    [slide](const Shown& shown) { return shown.slide == slide; });
    if (known != m_slides.end()) {
        // Splicing moves the entry without copying it, and the bridge keeps its address, on which
        // the handlers below rely.
        m_slides.splice(m_slides.begin(), m_slides, known);
        return *m_slides.front().bridge;
    }
    m_slides.push_front({slide, std::make_unique<SlideMovieBridge>(m_settings, m_channel, m_basePath)});
    // The new slide is already in front, so the one dropped is the one not shown for longest.
    if (m_slides.size() > keptSlides)
        m_slides.pop_back();
    SlideMovieBridge& bridge = *m_slides.front().bridge;
    const auto follow = [this, &bridge] {
        // A slide further back may finish loading late; it must not replace the picture of the one
        // in front.
        if (!m_slides.empty() && m_slides.front().bridge.get() == &bridge)
            slideLoaded();
        onChanged();
    };
    bridge.on<SlideMovieBridge::SlideLoadDone>(m_life, follow);
    bridge.on<SlideMovieBridge::SlideMissing>(m_life, follow);
    bridge.on<SlideMovieBridge::SlideToJump>(m_life, [this, &bridge] {
        turnTo(SlideDeck::Place{bridge.slideToJumpNo(), 0});
    });
    bridge.on<SlideMovieBridge::LinkTipChanged>(m_life, [this] { emit changed(); });
    const SlideDeck::Slide& told = m_deck->slides[size_t(slide)];
    // The film is given the deck's id, whereas places and m_slides go by the index in the deck.
    bridge.InitPlayer({.path = told.path,
                       .plays = told.playsAtOnce,
                       .slide = told.id,
                       .frame = frame,
                       .size = m_deck->size,
                       .isScaled = m_isScaled});
    return bridge;
}

void SlideLoadContainer::slideLoaded()
{
    m_shownSlide = m_slides.front().slide;
    // The title is drawn on the node itself and the film's picture becomes its child, so a film
    // that draws nothing leaves the title to be read.
    drawTitle(*m_picture, m_deck->size, m_deck->slides[size_t(m_shownSlide)].title);
    m_picture->setChildren({m_slides.front().bridge->picture()});
}

bool SlideLoadContainer::isLoading() const
{
    return m_isReading || (!m_slides.empty() && m_slides.front().bridge->isLoading());
}

QString SlideLoadContainer::problem() const
{
    // While m_triesAgain is set an attempt is still to come, so a deck that isn't there is no
    // problem yet.
    const bool isDeckMissing = !m_deck && !m_isReading && !m_triesAgain;
    const bool isSlideMissing = !m_slides.empty() && m_slides.front().bridge->isMissing();
    return isDeckMissing || isSlideMissing ? Texts::bundle().missingFile(m_title, m_support) : QString();
}

} // namespace recording

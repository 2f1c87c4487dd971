/*
 * Leads a picture player along the recorded slide changes. open() and apply() note the wanted
 * position, show() hands it to m_player, and follow() takes over the player's slide number once
 * its picture has loaded. The first show() also starts the player, after the position has been
 * set, and later ones reload if something failed and m_triesAgain is set.
 */
#include "recording/board/content/slideloadcontainernew.h"

#include "recording/board/content/contentaddress.h"
#include "shell/addresses.h"
#include "shell/texts.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

// Sides of 1 or less, or above 5000, give the usual one: 0 becomes 720 for the width, while 1024
// stays.
double sideOf(int told, double usual)
{
    constexpr int longest = 5000;
    return told > 1 && told <= longest ? told : usual;
}

SlideLoadContainerMob::Document documentOf(const Playback& playback, const Tab& tab)
{
    QString address = presentationAddress(playback.platform.settings, tab.source);
    // The ending is looked for anywhere in the address, since a query may follow it: "talk"
    // becomes "talk.xml", and "talk.xml?v=2" stays as it is.
    if (!address.contains(".xml"_L1))
        address += ".xml"_L1;
    return {.address = address,
            .version = tab.text("ppttype"),
            .imageEnding = u"_960,720.jpg"_s,
            .slideSize = {sideOf(tab.whole("pptw"), 720), sideOf(tab.whole("ppth"), 540)},
            .isConverted = true};
}

template <class Source> // a tab or a record
SlideLoadContainerMob::Position positionOf(const Source& source)
{
    return {source.whole("sn"), source.whole("fn"), source.whole("cs"), source.whole("an")};
}

} // namespace

SlideLoadContainerNew::SlideLoadContainerNew(Playback& playback, const Tab& tab)
    : m_title(tab.name), m_support(addresses::support(playback.platform.settings)),
      m_player(playerSettings(playback, documentOf(playback, tab).address), documentOf(playback, tab))
{
    // This class is no QObject, so the player serves as context too, and the connection ends with
    // it.
    QObject::connect(&m_player, &SlideLoadContainerMob::changed, &m_player, [this] { follow(); });
}

void SlideLoadContainerNew::open(const Tab& tab) { m_wanted = positionOf(tab); }

void SlideLoadContainerNew::apply(const EventRecord& record)
{
    if (record.kind() == "slideChange"_L1)
        m_wanted = positionOf(record);
}

void SlideLoadContainerNew::show()
{
    // Beyond the last slide is the last, whichever was on show before.
    if (const int count = m_player.slideCount())
        m_wanted.slide = std::clamp(m_wanted.slide, 0, count - 1);
    if (m_player.position() != m_wanted)
        m_player.showSlide(m_wanted);
    // An empty presentation has no picture to wait for, so the shapes go to the wanted slide at
    // once.
    if (isEmpty())
        m_shownSlide = m_wanted.slide;
    // Taken before the branch, so that a first show() uses up the flag too and the next one
    // doesn't load a second time.
    const bool triesAgain = std::exchange(m_triesAgain, false);
    if (!std::exchange(m_isBegun, true)) {
        m_shownSlide = m_wanted.slide;
        m_player.initPlayer({});
    } else if (triesAgain && (m_player.hasFailed() || m_player.isSlideMissing())) {
        m_player.loadAgain();
    }
}

// The shapes of a slide wait for its picture: they would lie on the one before.
void SlideLoadContainerNew::follow()
{
    // While a picture loads, m_shownSlide keeps the number of the slide still to be seen.
    if (!m_player.isLoading())
        m_shownSlide = m_player.position().slide;
    // The connection exists from the constructor on, so the player may report before onChanged has
    // been set.
    if (onChanged)
        onChanged();
}

QString SlideLoadContainerNew::problem() const
{
    // Three cases count as missing: the presentation failed, the current slide can't be had, or it
    // loaded with no slides at all.
    return m_player.hasFailed() || m_player.isSlideMissing() || isEmpty()
               ? Texts::bundle().missingFile(m_title, m_support)
               : QString();
}

} // namespace recording

/*
 * Starts a SlideMovie with an address that holds all its settings, then talks to it by messages
 * over a LocalChannel. InitPlayer() leads to load(), which opens this side's end and builds the
 * movie; its answers reach hear(), which updates the state and raises events. A failed load is
 * repeated under new channel names until the attempts are used up. Commands go out through send()
 * once the movie has announced itself.
 */
#include "recording/board/content/slidemoviebridge.h"

#include "base/numbers.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

const QString wrapper = u"SlidePlayer"_s; // what the film of old was loaded into
constexpr int mostAttempts = 3;           // else a slide that is missing would hold the class up for ever

QString flagText(bool flag) { return flag ? u"true"_s : u"false"_s; }

} // namespace

void SlideMovieBridge::InitPlayer(const Start& start)
{
    m_start = start;
    // The address is resolved once here; repeated loads use the resolved path in m_start.
    m_start.path = m_settings.hosts.fileAddress(start.path);
    m_failures = 0;
    load();
}

void SlideMovieBridge::load()
{
    // The bridges of a presentation share one channel, so the names carry the time and the slide:
    // slide 4 at millisecond 1000 gives "board10004_7" and "slide10004_7".
    const auto nameOf = [&](const QString& end) {
        return end + QString::number(m_settings.scheduler.wallClock().toMSecsSinceEpoch()) +
               QString::number(m_start.slide) + "_7"_L1;
    };
    const QString receiver = nameOf(u"board"_s);
    m_movieName = nameOf(u"slide"_s);
    // SlideMovie cuts the path out between "?u=" and the last "&isPlay=", so these two must stay
    // first and next to each other. The path goes in unescaped: "a.jpg?x=1&y=2" comes out whole.
    const std::pair<const char*, QString> query[] = {{"?u=", m_start.path},
                                                     {"&isPlay=", flagText(m_start.plays)},
                                                     {"&sn=", QString::number(m_start.slide)},
                                                     {"&r=", receiver},
                                                     {"&s=", m_movieName},
                                                     {"&fn=", QString::number(m_start.frame)},
                                                     {"&wd=", numberText(m_start.area.width())},
                                                     {"&ht=", numberText(m_start.area.height())},
                                                     {"&swd=", numberText(m_start.size.width())},
                                                     {"&sht=", numberText(m_start.size.height())},
                                                     {"&scl=", flagText(m_start.isScaled)}};
    m_address = m_basePath + u'/' + wrapper;
    for (const auto& [key, value] : query)
        m_address += QLatin1String(key) + value;
    m_isLoading = true;
    m_isMissing = false;
    // Replacing m_end silences the end of an earlier attempt, and messages still on their way to
    // its name are lost. A repeated load runs inside that old receiver, which LocalChannel::send()
    // keeps alive until it returns.
    m_end = m_channel.open(receiver,
                           [this](const QString& call, const QVariantMap& fields) { hear(call, fields); });
    m_movie = std::make_unique<SlideMovie>(m_settings, m_channel, m_address);
}

void SlideMovieBridge::hear(const QString& call, const QVariantMap& fields)
{
    if (call == "LCConnected"_L1) {
        m_isConnected = true;
    } else if (call == "CallComplete"_L1 || call == "ResizeDone"_L1) {
        m_size = {fields[u"width"_s].toDouble(), fields[u"height"_s].toDouble()};
        // A resize says nothing about loading, so it leaves m_isLoading alone.
        if (call == "ResizeDone"_L1) {
            raise<ResizeSlide>();
            return;
        }
        // Cleared before the event, because listeners ask isLoading() while they handle it.
        m_isLoading = false;
        raise<SlideLoadDone>();
    } else if (call == "ErrorLoading"_L1) {
        loadAgain(fields[u"slide"_s].toInt());
    } else if (call == "JumpToSlide"_L1) {
        // The event carries no number; listeners fetch it with slideToJumpNo(), so it must be
        // stored first.
        m_slideToJump = readInt(fields[u"slide"_s].toString());
        raise<SlideToJump>();
    } else if (call == "ShowHyperLinkToolTip"_L1 || call == "HideHyperLinkToolTip"_L1) {
        // A message without text gives an empty string, which clears the tip.
        m_linkTip = fields[u"text"_s].toString();
        raise<LinkTipChanged>();
    }
}

void SlideMovieBridge::loadAgain(int slide)
{
    m_start.slide = slide;
    // The first and second failures load again, the third gives up: three loads in all for one
    // InitPlayer().
    if (++m_failures < mostAttempts) {
        load();
        return;
    }
    m_isLoading = false;
    m_isMissing = true;
    raise<SlideMissing>();
}

void SlideMovieBridge::send(const QString& command, const QVariantMap& fields)
{
    // The scheduler delivers LCConnected after load() has returned, so a command sent right behind
    // the first InitPlayer() goes nowhere. The first frame and the play flag are in the address
    // for that reason.
    if (m_isConnected)
        m_channel.send(m_movieName, command, fields);
}

void SlideMovieBridge::SoundOnOff(bool mute) { send(u"SoundOnOff"_s, {{u"mute"_s, mute}}); }

void SlideMovieBridge::NextAnimation(int frame, int slide, bool mute, int animation)
{
    // The number is kept for AnimationIndex() and isn't part of the message; the film goes by the
    // frame.
    m_animation = animation;
    send(u"NextAnimation"_s, {{u"frame2move"_s, frame}, {u"slideNo"_s, slide}, {u"mute"_s, mute}});
}

void SlideMovieBridge::PreviousAnimation(int frame, int slide, bool mute, int animation)
{
    m_animation = animation;
    send(u"PreviousAnimation"_s, {{u"frame2move"_s, frame}, {u"slideNo"_s, slide}, {u"mute"_s, mute}});
}

void SlideMovieBridge::StartSlide(bool mute, bool plays, int frame)
{
    send(u"StartSlide"_s, {{u"mute"_s, mute}, {u"isPlay"_s, plays}, {u"frameNo"_s, frame}});
}

void SlideMovieBridge::MakeSlideToStart() { send(u"LoadFromStart"_s); }

// The movie answers with ResizeDone, which hear() turns into ResizeSlide. The size in that answer
// is the one from the address, not the one sent here.
void SlideMovieBridge::ScaleSlide(QSizeF slide, QSizeF area)
{
    send(u"ScaleSlide"_s, {{u"slideWidth"_s, slide.width()},
                           {u"slideHeight"_s, slide.height()},
                           {u"parentWidth"_s, area.width()},
                           {u"parentHeight"_s, area.height()}});
}

} // namespace recording

/*
 * Rebuilds what the shared player held, from a tab's attributes and then from one record after
 * another. A position is kept as a place in the film and the moment it applied, so placeAt() can
 * work out a later one and nothing has to tick. begin() takes over the state a tab came with,
 * apply() changes it, and both set the clock through stand() and forget the film through clear().
 */
#include "recording/films/mediascene.h"

#include "base/numbers.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

Time seconds(const QString& text)
{
    // Anything unreadable or negative becomes 0, and the fraction is dropped: 12.7 gives 12000 ms.
    // The limit keeps a huge number from overflowing qint64.
    constexpr double longest = 1e6;
    return Time(qint64(std::clamp(std::floor(readNumber(text).value_or(0)), 0.0, longest) * 1000));
}

} // namespace

// A tab tells what was done last, also when that ended the film.
void MediaScene::begin(const Tab& tab)
{
    const QString running = tab.text("tmURL"), action = tab.text("tmaction");
    const QString deleted = tab.text("tmdel").toUpper();
    // A deletion can name another film than the one that is on: with "a" on, tmURL "b" and tmdel
    // "Y" leave "a" running.
    const bool isOther = deleted == u"Y" && !address.isEmpty() && running != address;
    const bool hasEnded = action == u"close" || deleted == u"CL" || (deleted == u"Y" && !isOther);
    if (!running.isEmpty() && !hasEnded && (running == address || isOther))
        return; // it goes on
    const bool isOpened = action == u"launch" || action == u"open";
    // Has to be asked before clear(), which overwrites m_ended with the film that was on.
    const bool staysClosed = running == m_ended && !isOpened;
    clear();
    if (running.isEmpty() || hasEnded || staysClosed)
        return;
    address = running;
    type = tab.text("tmtype");
    label = tab.text("tmlabel");
    subType = tab.text("tmfiletype");
    isShown = true;
    isMuted = tab.text("tmvol") == u"m";
    setWindow(tab.text("tpstate"));
    stand(tab.text("tmstate") != u"pause" && tab.text("tmaction") != u"end", seconds(tab.text("tmprog")),
          tab.start);
}

void MediaScene::apply(const EventRecord& record)
{
    if (record.kind() != u"mp")
        return;
    isShown = true;
    const QString change = record.text("mchange");
    const Time time = record.time();
    if (change == u"action") {
        act(record);
    } else if (change == u"state") {
        setWindow(record.text("pstate"));
    } else if (change == u"medAct") {
        const bool plays = record.text("mstate") != u"pause";
        const Time told = seconds(record.text("mprog"));
        // Without a usable mprog the clock tells: a film that ran from 10 s at 0:60 and is paused
        // at 0:75 stands at 25 s.
        stand(plays, plays && told > Time(0) ? told : placeAt(time), time);
    } else if (change == u"seek") {
        stand(isPlaying, seconds(record.text("mseek")), time);
    } else if (change == u"vol") {
        isMuted = record.text("mvol") == u"m";
    } else if (change == u"del") {
        const QString deleted = record.text("mdel").toUpper();
        const QString which = record.text("mURL");
        if (deleted == u"CL" || (deleted == u"Y" && (which.isEmpty() || which == address)))
            clear();
    }
    // Undoes the assignment above when there is no film, so that a late record can't show an empty
    // player.
    isShown = isShown && !address.isEmpty();
}

void MediaScene::act(const EventRecord& record)
{
    const QString action = record.text("maction");
    const Time time = record.time();
    if (action == u"close") {
        clear();
    } else if (action == u"end") {
        // The address stays, so an ended film is still on show, at its beginning.
        stand(false, Time(0), time);
    } else if (action == u"launch" || action == u"afterDel" || (action == u"open" && address.isEmpty())) {
        address = record.text("mURL");
        type = record.text("mtype");
        label = record.text("mlabel");
        subType = record.text("mfiletype");
        isMuted = record.text("mvol") == u"m";
        setWindow(record.text("pstate"));
        const bool isOpened = action == u"open"; // it waits where it was closed
        stand(!isOpened && record.text("mstate") != u"pause",
              isOpened || type == u"yt" ? seconds(record.text("mprog")) : Time(0), time);
    }
}

void MediaScene::stand(bool playing, Time at, Time time)
{
    // The three belong together: placeAt() counts from `since` while the film plays, so a new
    // state with an old moment would add time that has passed already.
    isPlaying = playing;
    place = at;
    since = time;
}

void MediaScene::setWindow(const QString& state)
{
    const QString now = state.section(u'~', 0, 0);
    if (now == u"max")
        window = Maximized;
    else if (now == u"min")
        window = Minimized;
    else if (now == u"none")
        window = Normal;
}

void MediaScene::clear()
{
    // Saved first, since the assignment below wipes m_ended, too. Clearing twice keeps the name.
    const QString ended = address.isEmpty() ? m_ended : address;
    *this = {};
    m_ended = ended;
}

} // namespace recording

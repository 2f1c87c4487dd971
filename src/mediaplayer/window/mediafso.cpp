#include "mediaplayer/window/mediafso.h"

#include "base/numbers.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace mediaplayer {

namespace {

const QString currentSlot = u"cv"_s; // the address of the film that is on
const QString progressSlot = u"progress"_s;
// Older clients look at the first change of an event only, so the current film is named in an event of its
// own.
constexpr auto untilCurrent = 200ms;

bool startsFilm(const MediaEntry& entry)
{
    return entry.changeIn == "action"_L1 &&
           (entry.info.action == "launch"_L1 || entry.info.action == "afterDel"_L1);
}

} // namespace

void MediaFso::createFso()
{
    disconnectFso();
    auto object = m_host.sharedObject(u"rec_MediaList"_s);
    if (!object)
        return;
    m_joined.emplace(m_host.scheduler(), std::move(object));
    m_joined->object->onSync = [this](const rtmp::Sync& sync) {
        if (sync.first)
            readAll(sync);
        else
            readChanges(sync);
    };
}

// Clients that write at the same moment, or twice in it, must not overwrite each other.
QString MediaFso::newSlot()
{
    m_lastSlot = std::max(m_lastSlot + 1, double(m_host.scheduler().now().count()));
    return u"ml_"_s + numberText(m_host.classTime()) + u'_' + numberText(m_lastSlot);
}

void MediaFso::updateFso(const QString& changeIn)
{
    if (m_joined)
        write({m_host.userId(), m_joined->info, changeIn});
}

void MediaFso::write(MediaEntry entry)
{
    entry.writeTime = nextTime();
    const bool isProgress = entry.changeIn == "progress"_L1;
    const QString slot = isProgress ? progressSlot : newSlot();
    if (!isProgress)
        m_joined->written.push_back({slot, entry});
    m_joined->writes.set(slot, entry.text());
    if (startsFilm(entry) || entry.changeIn == "del"_L1)
        m_joined->current = m_host.scheduler().after(untilCurrent, [this, entry] { nameCurrent(entry); });
}

// Whoever comes late sorts the entries by their times. So an own one is later than all that are known, also
// when several are written at the same moment, or before the server has told how it counts.
double MediaFso::nextTime()
{
    double& last = m_joined->lastTime;
    const double now = m_host.classTime();
    last = m_host.hasHappened(last) ? std::max(last + 1, now) : now;
    return last;
}

void MediaFso::nameCurrent(const MediaEntry& latest)
{
    if (latest.changeIn != "del"_L1)
        m_joined->writes.set(currentSlot, latest.info.url);
    else if (latest.info.del == "CL"_L1 || m_joined->object->value(currentSlot).toText() == latest.info.url)
        m_joined->writes.set(currentSlot, {});
}

std::vector<MediaEntry> MediaFso::entries(const rtmp::Sync& sync) const
{
    std::vector<MediaEntry> entries;
    for (const auto& change : sync.changes) {
        const Value value = m_joined->object->value(change.slot);
        if (change.kind != rtmp::SlotChange::Changed || change.slot == currentSlot || !value.holds<QString>())
            continue;
        MediaEntry entry = MediaEntry::read(value.toText());
        if (entry.isUnderstood())
            entries.push_back(std::move(entry));
    }
    return entries;
}

void MediaFso::readAll(const rtmp::Sync& sync)
{
    MediaHistory history;
    std::vector<MediaEntry> found = entries(sync);
    // Entries whose time can't be true count only where there are no others.
    const auto isTrue = [this](const MediaEntry& entry) { return m_host.hasHappened(entry.writeTime); };
    if (std::ranges::any_of(found, isTrue))
        std::erase_if(found, std::not_fn(isTrue));
    for (const MediaEntry& entry : found) {
        history.add(entry);
        m_joined->lastTime = std::max(m_joined->lastTime, entry.writeTime);
    }
    for (const Written& own : m_joined->written) // before he knew of all that
        history.add(own.entry);
    const Value current = m_joined->object->value(currentSlot);
    const MediaRefreshed refreshed{
        history.films(), history.latest(current.isNothing() ? std::nullopt : std::optional(current.toText())),
        history.openedAt()};
    if (!found.empty() && !refreshed.films.empty())
        raise(refreshed);
}

void MediaFso::readChanges(const rtmp::Sync& sync)
{
    std::vector<MediaEntry> changes;
    for (const auto& change : sync.changes) {
        if (change.kind == rtmp::SlotChange::Accepted) {
            accepted(change.slot, changes);
        } else if (change.kind == rtmp::SlotChange::Refused &&
                   std::ranges::find(m_joined->written, change.slot, &Written::slot) !=
                       m_joined->written.end()) {
            raise(MediaRefused{});
            return;
        }
    }
    for (const MediaEntry& entry : entries(sync)) {
        if (entry.uId == m_host.userId())
            continue;
        overtake(entry);
        m_joined->lastTime = std::max(m_joined->lastTime, entry.writeTime);
        changes.push_back(entry);
    }
    // In the order in which things happened; what happened at once stays in the order of the server.
    std::ranges::stable_sort(changes, {}, &MediaEntry::writeTime);
    const auto life = m_life.watch();
    for (const MediaEntry& entry : changes) {
        raise(ValueUpdated{entry});
        if (life.expired() || !m_joined)
            return;
    }
}

// Everybody else sees the changes in the order of the server. What this user did on his own screen counts
// again when it comes after something that only arrived there later.
void MediaFso::accepted(const QString& slot, std::vector<MediaEntry>& changes)
{
    const auto found = std::ranges::find(m_joined->written, slot, &Written::slot);
    if (found == m_joined->written.end())
        return;
    const Written own = *found;
    m_joined->written.erase(found);
    if (own.overtakenBy == never)
        return;
    changes.push_back(own.entry);
    overtake(own.entry); // what he did afterwards
    if (own.overtakenBy >= own.entry.writeTime)
        write(own.entry); // who comes later goes by the time
}

void MediaFso::overtake(const MediaEntry& entry)
{
    const auto standsAlone = [](const QString& what) { return what == "vol"_L1 || what == "pos"_L1; };
    for (Written& own : m_joined->written) {
        const QString &one = own.entry.changeIn, &other = entry.changeIn;
        if (one == other || !(standsAlone(one) || standsAlone(other) || other == "progress"_L1))
            own.overtakenBy = std::max(own.overtakenBy, entry.writeTime);
    }
}

} // namespace mediaplayer

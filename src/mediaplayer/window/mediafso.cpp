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

MediaFso::MediaFso(MediaListHost& host) : m_host(host) {}

void MediaFso::createFso()
{
    disconnectFso();
    m_object = m_host.sharedObject(u"rec_MediaList"_s);
    if (!m_object)
        return;
    m_writes.emplace(m_host.scheduler(), *m_object);
    objMediaInfo.emplace();
    m_object->onSync = [this](const rtmp::Sync& sync) {
        if (sync.first)
            readAll(sync);
        else
            readChanges(sync);
    };
}

void MediaFso::disconnectFso()
{
    m_writes.reset();
    m_object.reset();
    m_current.cancel();
    m_written.clear();
    m_lastTime = never;
    objMediaInfo.reset();
    latestValueCollection.clear();
    latest.reset();
}

// Clients that write at the same moment, or twice in it, must not overwrite each other.
QString MediaFso::newSlot()
{
    m_lastSlot = std::max(m_lastSlot + 1, double(m_host.scheduler().now().count()));
    return u"ml_"_s + numberText(m_host.classTime()) + u'_' + numberText(m_lastSlot);
}

void MediaFso::updateFso(const QString& changeIn)
{
    if (m_object && objMediaInfo)
        write({m_host.userId(), *objMediaInfo, changeIn});
}

void MediaFso::write(MediaEntry entry)
{
    m_lastTime = std::max(m_lastTime + 1, m_host.classTime()); // what is written in one go keeps its order
    entry.writeTime = m_lastTime;
    const bool isProgress = entry.changeIn == "progress"_L1;
    const QString slot = isProgress ? progressSlot : newSlot();
    if (!isProgress)
        m_written.push_back({slot, entry});
    m_writes->set(slot, entry.text());
    if (startsFilm(entry) || entry.changeIn == "del"_L1)
        m_current = m_host.scheduler().after(untilCurrent, [this, entry] { nameCurrent(entry); });
}

void MediaFso::nameCurrent(const MediaEntry& latest)
{
    if (latest.changeIn != "del"_L1)
        m_writes->set(currentSlot, latest.info.url);
    else if (latest.info.del == "CL"_L1 || m_object->value(currentSlot).toText() == latest.info.url)
        m_writes->set(currentSlot, {});
}

std::vector<MediaEntry> MediaFso::entries(const rtmp::Sync& sync) const
{
    std::vector<MediaEntry> entries;
    for (const auto& change : sync.changes) {
        const Value value = m_object->value(change.slot);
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
    const std::vector<MediaEntry> found = entries(sync);
    for (const MediaEntry& entry : found)
        history.add(entry);
    for (const Written& own : m_written) // before he knew of all that
        history.add(own.entry);
    const Value current = m_object->value(currentSlot);
    latestValueCollection = history.films();
    latest = history.latest(current.isNothing() ? std::nullopt : std::optional(current.toText()));
    if (!found.empty() && !latestValueCollection.empty())
        raise(MediaRefreshed{});
}

void MediaFso::readChanges(const rtmp::Sync& sync)
{
    std::vector<MediaEntry> changes;
    for (const auto& change : sync.changes) {
        if (change.kind == rtmp::SlotChange::Accepted) {
            accepted(change.slot, changes);
        } else if (change.kind == rtmp::SlotChange::Refused &&
                   std::ranges::find(m_written, change.slot, &Written::slot) != m_written.end()) {
            raise(MediaRefused{});
            return;
        }
    }
    for (const MediaEntry& entry : entries(sync)) {
        if (entry.uId == m_host.userId())
            continue;
        overtake(entry);
        changes.push_back(entry);
    }
    // In the order in which things happened; what happened at once stays in the order of the server.
    std::ranges::stable_sort(changes, {}, &MediaEntry::writeTime);
    const auto life = m_life.watch();
    for (const MediaEntry& entry : changes) {
        raise(ValueUpdated{entry});
        if (life.expired() || !m_object)
            return;
    }
}

// Everybody else sees the changes in the order of the server. What this user did on his own screen counts
// again when it comes after something that only arrived there later.
void MediaFso::accepted(const QString& slot, std::vector<MediaEntry>& changes)
{
    const auto found = std::ranges::find(m_written, slot, &Written::slot);
    if (found == m_written.end())
        return;
    const Written own = *found;
    m_written.erase(found);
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
    for (Written& own : m_written) {
        const QString &one = own.entry.changeIn, &other = entry.changeIn;
        if (one == other || !(standsAlone(one) || standsAlone(other) || other == "progress"_L1))
            own.overtakenBy = std::max(own.overtakenBy, entry.writeTime);
    }
}

} // namespace mediaplayer

#include "live/screenshare/screensharefso.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"
#include "session/classtime.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// How the sharing client takes the screen. Ours never shares one, and says what everybody says.
constexpr int quality = 75, performance = 70, framesPerSecond = 10, keyFrameInterval = 300;

// Where each field stands in a record; between them lies how the screen is taken.
enum Field {
    UserId = 1,
    UserName,
    Room,
    ArchiveId,
    Time,
    Status,
    SubState = 12,
    Width,
    Height,
    VideoName,
    Count = VideoName + 2 // with the empty one behind the last mark
};

ScreenShareFso::Info infoIn(const delimited::Fields& record)
{
    // The sharer's name may hold the mark, which pushes the rest along.
    const bool isPlain = record.text(Status) == "On"_L1 || record.text(Status) == "Off"_L1;
    const qsizetype marks = isPlain ? 0 : std::max<qsizetype>(0, record.count() - Count);
    return {.uID = record.text(UserId),
            .uName = readName(record.text(UserName, Room + marks)),
            .room = record.text(Room + marks),
            .archiveID = record.text(ArchiveId + marks),
            .time = record.text(Time + marks),
            .status = record.text(Status + marks),
            .subState = record.text(SubState + marks),
            .publisherWdth = record.text(Width + marks),
            .publisherHt = record.text(Height + marks),
            .videoName = record.text(VideoName + marks)};
}

} // namespace

void ScreenShareFso::createFso()
{
    rtmp::Connection* const connection = m_services.info.FMSConnection;
    if (!connection || !connection->isConnected())
        return;
    m_joined.emplace(Joined{.shared = connection->sharedObject(u"rec_AdobeSS"_s),
                            .follow = {m_services.platform.scheduler, [this] { follow(); }}});
    m_joined->shared->onSync = [this](const rtmp::Sync& sync) { hear(sync); };
}

void ScreenShareFso::hear(const rtmp::Sync& sync)
{
    if (!std::exchange(m_joined->isKnown, true)) {
        hearNewest(sync);
        raise<AdobeScreenSharing>();
        if (m_joined) // whatever comes from now on is new
            m_joined->begunAt.reset();
        return;
    }
    std::vector<Info>& records = m_joined->unfollowed;
    for (const auto& change : sync.changes) {
        const auto record = readRecord(change.slot);
        if (!record)
            continue;
        // Of the records that come in one turn two can matter: the last that ended a share, and the last that
        // began one after it.
        const bool ends = record->status == "Off"_L1;
        std::erase_if(records, [ends](const Info& earlier) { return ends || earlier.status != "Off"_L1; });
        records.push_back(*record);
    }
    if (!records.empty())
        m_joined->follow.ask();
}

void ScreenShareFso::follow()
{
    for (const Info& record : std::exchange(m_joined->unfollowed, {})) {
        m_joined->newest = record;
        raise<AdobeScreenSharing>();
        if (!m_joined)
            return;
    }
}

// A record whose time can't be true counts only where no other does.
void ScreenShareFso::hearNewest(const rtmp::Sync& sync)
{
    std::pair<bool, double> newest;
    std::vector<std::pair<double, bool>> steps; // when, and whether it ended a share
    for (const auto& change : sync.changes) {
        const auto record = readRecord(change.slot);
        const double time = record ? readNumber(record->time).value_or(0) : 0;
        const std::pair age(m_services.time.hasHappened(time), time);
        if (record && age.first)
            steps.emplace_back(time, record->status == "Off"_L1);
        if (!record || (newest.second != 0 && newest >= age))
            continue;
        newest = age;
        m_joined->newest = *record;
    }
    // A share began with the first step after the last end.
    std::ranges::sort(steps);
    for (const auto& [time, ends] : steps)
        m_joined->begunAt = ends ? std::nullopt : std::optional(m_joined->begunAt.value_or(time));
}

// Not every slot holds one, and some are for others.
std::optional<ScreenShareFso::Info> ScreenShareFso::readRecord(const QString& slot)
{
    const QString text = m_joined ? m_joined->shared->value(slot).toText() : QString();
    if (text.isEmpty())
        return {};
    const delimited::Fields fields(text);
    if (slot == "key"_L1) {
        latestKey = fields.text(0);
        latestUrl = fields.text(1);
        return {};
    }
    if (slot == "cr"_L1) {
        currentRoom = fields.text(0);
        return {};
    }
    const Info record = infoIn(fields);
    return record.subState == "s"_L1 ? std::nullopt : std::optional(record);
}

void ScreenShareFso::updateFso(const QString& status, const QString& subState, const QString& videoName)
{
    if (!m_joined)
        return;
    const GlobalInfo& info = m_services.info;
    const Record& device = m_services.user.objUserExtraInfo;
    const double newest = readNumber(m_joined->newest.time).value_or(0); // which this one follows
    const double now = m_services.time.permaElapsedTimeInMilliSec();
    const QString time =
        numberText(std::round(m_services.time.hasHappened(newest) ? std::max(newest + 1, now) : now));
    const QString id = QString::number(info.UserID);
    m_joined->shared->set(
        id + u'_' + time,
        delimited::frame({id, delimited::plain(info.UserName), QString(), QString(), time, status, time,
                          QString::number(quality), QString::number(performance),
                          QString::number(framesPerSecond), QString::number(keyFrameInterval), subState,
                          device.text(u"screenResolutionX"), device.text(u"screenResolutionY"), videoName}));
}

bool ScreenShareFso::isSSRunning() const
{
    return m_joined && m_joined->newest.status == "On"_L1 && m_joined->newest.subState == "j"_L1;
}

bool ScreenShareFso::isSSPublisher() const
{
    return isSSRunning() && sameId(m_joined->newest.uID, m_services.info.UserID);
}

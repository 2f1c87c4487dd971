#include "live/screenshare/screensharefso.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "session/classtime.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// How the sharing client takes the screen. Ours never shares one, and says what everybody says.
constexpr int quality = 75, performance = 70, framesPerSecond = 10, keyFrameInterval = 300;

// Where each field stands in a record; between them lies how the screen is taken.
enum Field { UserId = 1, UserName, Room, ArchiveId, Time, Status, SubState = 12, Width, Height, VideoName };

bool isForOthers(const delimited::Fields& record) { return record.text(SubState) == "s"_L1; }

ScreenShareFso::Info infoIn(const delimited::Fields& record)
{
    return {.uID = record.text(UserId),
            .uName = record.text(UserName),
            .room = record.text(Room),
            .archiveID = record.text(ArchiveId),
            .time = record.text(Time),
            .status = record.text(Status),
            .subState = record.text(SubState),
            .publisherWdth = record.text(Width),
            .publisherHt = record.text(Height),
            .videoName = record.text(VideoName)};
}

} // namespace

void ScreenShareFso::createFso()
{
    rtmp::Connection* const connection = m_services.info.FMSConnection;
    if (!connection || !connection->isConnected())
        return;
    objInfo = Info();
    firstTimeFso = true;
    m_records = connection->sharedObject(u"rec_AdobeSS"_s);
    m_records->onSync = [this](const rtmp::Sync& sync) { read(sync); };
}

void ScreenShareFso::reset()
{
    m_records.reset();
    objInfo.reset();
}

void ScreenShareFso::read(const rtmp::Sync& sync)
{
    if (std::exchange(firstTimeFso, false)) {
        readNewest(sync);
        raise<AdobeScreenSharing>();
        return;
    }
    for (const auto& change : sync.changes) {
        const QString text = m_records ? m_records->value(change.slot).toText() : QString();
        const delimited::Fields record(text);
        if (text.isEmpty() || readOther(change.slot, text) || isForOthers(record))
            continue;
        objInfo = infoIn(record);
        raise<AdobeScreenSharing>();
    }
}

bool ScreenShareFso::readOther(const QString& slot, const QString& text)
{
    const delimited::Fields fields(text);
    if (slot == "key"_L1) {
        latestKey = fields.text(0);
        latestUrl = fields.text(1);
    } else if (slot == "cr"_L1) {
        currentRoom = fields.text(0);
    } else {
        return false;
    }
    return true;
}

void ScreenShareFso::readNewest(const rtmp::Sync& sync)
{
    double newest = 0;
    for (const auto& change : sync.changes) {
        const QString text = m_records->value(change.slot).toText();
        const delimited::Fields record(text);
        if (text.isEmpty() || readOther(change.slot, text) || isForOthers(record))
            continue;
        const double time = record.number(Time);
        if (newest != 0 && newest >= time)
            continue;
        newest = time;
        objInfo = infoIn(record);
    }
}

void ScreenShareFso::updateFso(const QString& status, const QString& subState, const QString& videoName)
{
    if (!m_records)
        return;
    const GlobalInfo& info = m_services.info;
    const Record& device = m_services.user.objUserExtraInfo;
    const QString time = numberText(std::round(m_services.time.permaElapsedTimeInMilliSec()));
    const QString id = QString::number(info.UserID);
    m_records->set(
        id + u'_' + time,
        delimited::frame({id, delimited::plain(info.UserName), QString(), QString(), time, status, time,
                          QString::number(quality), QString::number(performance),
                          QString::number(framesPerSecond), QString::number(keyFrameInterval), subState,
                          device.text(u"screenResolutionX"), device.text(u"screenResolutionY"), videoName}));
}

bool ScreenShareFso::isSSRunning() const
{
    return objInfo && objInfo->status == "On"_L1 && objInfo->subState == "j"_L1;
}

bool ScreenShareFso::isSSPublisher() const
{
    return isSSRunning() && sameId(objInfo->uID, m_services.info.UserID);
}

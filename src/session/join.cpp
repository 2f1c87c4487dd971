#include "session/join.h"

#include "rtmp/amf3.h"
#include "session/classobjects.h"
#include "session/events.h"
#include "session/participants.h"
#include "session/phoneviewers.h"
#include "session/userexpdata.h"
#include "session/videocount.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {

double sizeOnTheWire(std::initializer_list<Value> values)
{
    double size = 0;
    for (const auto& value : values) {
        QByteArray bytes;
        rtmp::writeAmf3(bytes, value);
        size += double(bytes.size());
    }
    return size;
}

} // namespace

Join::Join(const LayerContext& context, const Uses& uses) : m_context(context), m_uses(uses)
{
    m_context.calls.take(u"LoadClientInfoFromServer"_s, this, &Join::LoadClientInfoFromServer);
}

void Join::LoadClientInfoFromServer(const Record& clientDetail, const Record& usersDetail, double sessionTime,
                                    const Value& showRecording, const Value& startRecording,
                                    const Value& session, const Record& addresses)
{
    GlobalInfo& info = m_context.info;
    ControlsFields& fields = m_context.fields;
    const Record user = clientDetail.record(u"user");

    m_uses.participants.startAnew();
    info.setUserIP(addresses.text(u"ip"));
    info.SessionTime = sessionTime;
    if (sessionTime >= 0)
        info.IsSessionOn = true;
    takeOwnUser(user);
    m_uses.objects.emplace(m_context, m_uses.status, m_uses.bandwidth); // early, so that no line is lost
    makeControlRecord(user);
    fields.clientDetails = clientDetail;
    fields.usersDetails = usersDetail;

    UserExpData& figures = m_context.figures;
    figures.initLoadDataSize = sizeOnTheWire(
        {clientDetail, usersDetail, sessionTime, showRecording, startRecording, session, addresses});
    figures.userIp = addresses.text(u"ip");
    figures.userOs = m_context.user.userInformationObj.text(u"OS");

    tellWhetherBlocked();
    m_context.layer.raise(session::LayoutStartLoading{});
    fillParticipants(usersDetail);
    if (m_uses.objects) // whoever has heard of the join may have left
        m_uses.objects->open(user, addresses);
    logJoin(user);
}

void Join::takeOwnUser(const Record& user)
{
    GlobalInfo& info = m_context.info;
    info.joinedAs(user);
    m_context.fields.userServerID = user.text(u"userServerID");
    m_context.layer.raise(session::GetUpdatedUserID{info.UserID});
    takeRights(user);
    info.SessionTotalTime = user.number(u"sessionDuration");
    info.sessionExtensionLimit = user.integer(u"sessionExtendTime");

    LocalStore& device = m_context.platform.stores.open(u"VC_iPadVc"_s);
    m_context.user.rememberIds(user, device);
    info.logMark = m_context.user.logMark(m_context.platform.stores.open(u"logMark"_s));
    const Value adjust = device.value(u"qZAutoAdjust"_s);
    info.AutoAdjustVolume = adjust.isNothing() || adjust.toFlag();
}

void Join::takeRights(const Record& user)
{
    GlobalInfo& info = m_context.info;
    const bool blocked = isBlocked(user);
    const ControlRecord told = ControlRecord::ofUser(user);
    info.HasVideoControl = !blocked && told.may(Medium::Picture);
    info.HasAudioControl = !blocked && told.may(Medium::Voice);
    info.setHasWrittingControl(!blocked && told.may(Medium::Writing));
    info.SaveBlockStatus(blocked ? u"blocked"_s : QString()); // it may have changed while we were away
}

// Whoever hears it answers the server with the control record of this join.
void Join::tellWhetherBlocked() const
{
    if (m_context.info.isBlocked())
        m_context.layer.raise(session::BlockedByPresenter{});
    else
        m_context.layer.raise(session::UnBlockedByPresenter{});
}

void Join::makeControlRecord(const Record& user)
{
    const GlobalInfo& info = m_context.info;
    m_context.fields.audioVideoGlobalObj =
        ControlRecord::atJoin(user, {.camera = info.VideoIndex(),
                                     .microphone = info.AudioIndex(),
                                     .cameraName = info.getVideoDeviceName(),
                                     .microphoneName = info.getAudioDeviceName()});
    m_uses.phones.joined(user);
}

void Join::fillParticipants(const Record& usersDetail)
{
    m_uses.videos.startAnew();
    for (qsizetype i = 0; i < usersDetail.size(); ++i) {
        const Record user = usersDetail.valueAt(i).toRecord().record(u"user");
        if (m_context.isOwnId(user.value(u"userID")))
            continue;
        m_uses.participants.add(user);
        m_uses.videos.add(user);
    }
    m_uses.participants.filled();
}

void Join::logJoin(const Record& user)
{
    auto& scheduler = m_context.platform.scheduler;
    m_logStep = scheduler.after(500ms, [this, user, &scheduler] {
        m_context.log(3200, {m_context.info.inLog(user.text(u"userStaticID")), user.text(u"userID"),
                             user.text(u"userName"), user.text(u"userType"), user.text(u"userCode"),
                             user.text(u"userBlocked")});
        m_logStep = scheduler.after(500ms, [this, user] {
            m_context.log(3201,
                          {user.text(u"userVideo"), user.text(u"userAudio"), user.text(u"userWriting")});
        });
    });
}

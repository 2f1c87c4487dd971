#include "session/controltransfer.h"

#include "session/consentrequest.h"
#include "session/events.h"
#include "session/noresponsewatch.h"
#include "session/p2pconnection.h"
#include "session/participantactions.h"
#include "session/videocount.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

ControlTransfer::ControlTransfer(const LayerContext& context, const Uses& uses)
    : m_context(context), m_uses(uses)
{
    auto& calls = m_context.calls;
    calls.take(u"TransferUserControlUFS"_s, this, &ControlTransfer::TransferUserControlUFS);
    calls.take(u"TakebackUserControlUFS"_s, this, &ControlTransfer::TakebackUserControlUFS);
    calls.take(u"UpdatePresenterViewAfterTransferControl"_s, this,
               &ControlTransfer::UpdatePresenterViewAfterTransferControl);
    calls.take(u"UpdatePresenterViewAfterTakeback"_s, this,
               &ControlTransfer::UpdatePresenterViewAfterTakeback);
    calls.take(u"AttendeeDeniedVideoControlFS"_s, this, &ControlTransfer::AttendeeDeniedVideoControlFS);
    calls.take(u"UpdatePresenterViewAfterAudioVideoChange"_s, this,
               &ControlTransfer::UpdatePresenterViewAfterAudioVideoChange);
}

void ControlTransfer::TransferUserControlUFS(const Record& given, const QString& controlType, const QString&,
                                             const QString& streamBase)
{
    Record record = given;
    if (!m_context.isOwnId(record.value(u"clientID")))
        return;
    GlobalInfo& info = m_context.info;
    m_context.layer.raise(session::ControlGiven{});
    info.P2PSlotAvilability = info.UserP2PStatus == 2 && isConnected(info.P2PConnection);
    record.set(u"p2pStatus", info.P2PSlotAvilability ? "true" : "false");

    const bool video = record.text(u"videoControl") == "true"_L1;
    const bool audio = record.text(u"audioControl") == "true"_L1;
    if (video || audio) // until the stream is up
        m_uses.watch.startNoResponseTimer(controlType);
    record.set(u"controlType", controlType);
    record.set(u"streamName", streamBase + u'_' + info.SFMSVal);
    noteIosViewer(record);
    info.HasVideoControl = info.HasVideoControl || video;
    info.HasAudioControl = info.HasAudioControl || audio;

    if (controlType == "writing"_L1)
        writingGranted(record);
    else if (m_context.main() && (controlType == "audio"_L1 || controlType == "video"_L1))
        mediaGranted(record);
    m_context.layer.raise(
        session::UpdateIconsOfControlBar{m_context.fields.audioVideoGlobalObj, controlType});
}

void ControlTransfer::writingGranted(const Record& given)
{
    GlobalInfo& info = m_context.info;
    Record record = given;
    record.set(u"writingCtr", true);
    becomesOwn(record);
    info.setHasWrittingControl(true);
    if (info.IsSessionOn) {
        record.set(u"streamName", "");
        confirm(record, info.P2PSlotAvilability);
    }
    const bool leads = record.text(u"userType") == "p"_L1 || info.UserGroupType == "gl"_L1;
    if (leads && record.text(u"audioControl") == "false"_L1 && record.text(u"videoControl") == "false"_L1)
        m_context.layer.raise(session::AvSync{record});
}

void ControlTransfer::mediaGranted(const Record& record)
{
    if (record.text(u"controlType") == "video"_L1)
        m_context.layer.raise(session::VideoControlTransfer{});
    becomesOwn(record);
    m_context.layer.raise(session::AvSync{record});
}

void ControlTransfer::SuccessfullyPublishStream(const Record& record)
{
    becomesOwn(record);
    GlobalInfo& info = m_context.info;
    const QString controlType = record.text(u"controlType");
    if (controlType == "video"_L1 || controlType == "audio"_L1) {
        info.HasVideoControl = controlType == "video"_L1;
        info.HasAudioControl = true;
    } else {
        info.setHasWrittingControl(true);
    }
    confirm(record, record.value(u"p2pStatus"));

    const QString video = record.text(u"videoStatus");
    m_context.trace(u"\nSuccessfullyPublishStream StreamName: "_s + record.text(u"streamName") +
                    u" ,ControlType : "_s + controlType + u" ,videoStatus: "_s +
                    (video.isEmpty() ? u"NoVideoControl"_s : video) + u" ,audioStatus: "_s +
                    record.text(u"audioStatus") + u" ,p2pStatus: "_s + record.text(u"p2pStatus") + u'\n');
}

void ControlTransfer::confirm(const Record& record, const Value& p2p) const
{
    m_context.callMain(u"TransferControlSuccessfully"_s, {record, p2p, "", m_context.info.getNetGroupId()});
}

void ControlTransfer::UpdatePresenterViewAfterTransferControl(const Record& record, const Value& streams)
{
    m_uses.videos.countAvailableVideos(streams);
    const QString controlType = record.text(u"controlType");
    const Value user = record.value(u"clientID");
    if (m_context.isOwnId(user)) {
        m_context.log(3205, {controlType, user.toText()});
        m_uses.watch.controlChanged();
    } else {
        m_uses.actions.updateParticipantControls(user, u"trComp"_s, controlType, record.text(u"userSettings"),
                                                 record);
    }
}

void ControlTransfer::TakebackUserControlUFS(const Record& record)
{
    const QString controlType = record.text(u"controlType");
    if (!m_context.isOwnId(record.value(u"clientID")))
        return;
    becomesOwn(record);
    if (controlType == "writing"_L1) {
        m_context.info.setHasWrittingControl(false);
        m_context.callMain(u"TakebackControlsSuccessfully"_s, {record, record.value(u"status")});
    } else if (controlType == "video"_L1 || controlType == "audio"_L1) {
        takeMediaRights(controlType);
        m_uses.consent.close();
        m_context.layer.raise(session::ControlTakeBack{record});
    }
}

void ControlTransfer::UnpublishSuccessful(const Record& record)
{
    takeMediaRights(record.text(u"controlType"));
    m_context.callMain(u"TakebackControlsSuccessfully"_s, {record, ""});
}

void ControlTransfer::takeMediaRights(const QString& controlType)
{
    if (controlType == "video"_L1)
        m_context.info.HasVideoControl = false;
    m_context.info.HasAudioControl = false;
}

void ControlTransfer::UpdatePresenterViewAfterTakeback(const Record& record, const Value&,
                                                       const Value& streams)
{
    const Value user = record.value(u"clientID");
    const QString controlType = record.text(u"controlType");
    m_uses.videos.forget(user);
    m_uses.videos.countAvailableVideos(streams);
    if (controlType == "video"_L1)
        m_context.layer.raise(session::RemoveUserVideo{user.toInt()});
    m_uses.actions.updateParticipantControls(user, u"tkComp"_s, controlType, record.text(u"userSettings"),
                                             {});
    if (controlType == "writing"_L1)
        m_context.layer.raise(session::WritingTaken{user});
    if (!m_context.isOwnId(user))
        return;
    becomesOwn(record);
    noteIosViewer(record);
    m_context.layer.raise(
        session::UpdateIconsOfControlBar{m_context.fields.audioVideoGlobalObj, controlType});
    m_context.log(3207, {controlType, user.toText()});
    m_uses.watch.controlChanged();
}

void ControlTransfer::AttendeeDeniedVideoControlFS(const Value&, const Record& record)
{
    m_uses.actions.updateParticipantControls(record.value(u"clientID"), u"attDeny"_s, {}, {}, record);
}

void ControlTransfer::UpdatePresenterViewAfterAudioVideoChange(const Value&, const Value& userId,
                                                               const QString& controlType, const Value&,
                                                               const QString& status, const Record& record)
{
    if (m_context.isOwnId(userId))
        becomesOwn(record);
    m_context.layer.raise(session::ListUpdateControlAudioVideo{userId.toInt(), status});
    m_uses.actions.updateParticipantControls(userId, u"update"_s, controlType, record.text(u"userSettings"),
                                             record);
}

// An Android client serves viewers on an iPhone or iPad in another way.
void ControlTransfer::noteIosViewer(Record record) const
{
    if (m_context.platform.device.osCode() == "android"_L1)
        record.set(u"isIPadUserExist", m_context.info.getIPadOSUser() ? "true" : "false");
}

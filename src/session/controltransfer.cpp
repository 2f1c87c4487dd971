/*
 * Carries out the giving and taking of audio, video and writing. For this user the record becomes
 * the shared own record, the rights in GlobalInfo follow, and events tell the classroom what to
 * publish or stop. Writing can be confirmed to the server from the handler itself; audio and video
 * wait for SuccessfullyPublishStream() or UnpublishSuccessful(), which the classroom calls. The
 * UpdatePresenterView handlers then bring video counts, participant rows and icons up to date,
 * also for changes to other users.
 */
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

// Records for other users are ignored. The unnamed argument is p2pStatus: whether the stream goes
// to peers is worked out here from this client's own state.
void ControlTransfer::TransferUserControlUFS(const Record& given, const QString& controlType, const QString&,
                                             const QString& streamBase)
{
    ControlRecord record(given);
    if (!m_context.isOwnId(record.user()))
        return;
    GlobalInfo& info = m_context.info;
    m_context.layer.raise(session::ControlGiven{});
    // Both are needed: a UserP2PStatus of 2 and a peer connection that stands.
    // SuccessfullyPublishStream() later reads the choice back from the record.
    info.P2PSlotAvilability = info.UserP2PStatus == 2 && isConnected(info.P2PConnection);
    record.setGoesToPeers(info.P2PSlotAvilability);

    const bool video = record.may(Medium::Picture), audio = record.may(Medium::Voice);
    // Asks for the rights in the record, not for the type just given: a writing grant whose record
    // also allows voice starts the timer too.
    if (video || audio) // until the stream is up
        m_uses.watch.startNoResponseTimer(controlType);
    // An unknown controlType gives no medium. The record then keeps what it was about and neither
    // grant below runs, but the rights and the icons are still updated.
    const auto medium = ControlRecord::mediumOf(controlType);
    if (medium)
        record.setAbout(*medium);
    // A base of "cam" and an SFMSVal of "2" give "cam_2".
    record.setStreamName(streamBase + u'_' + info.SFMSVal);
    noteIosViewer(record);
    // A grant only adds: a record without video leaves an earlier video right standing.
    info.HasVideoControl = info.HasVideoControl || video;
    info.HasAudioControl = info.HasAudioControl || audio;

    // Both branches replace the own record, which the icon event below then carries. Without a
    // main connection an audio or video grant is skipped and the event carries the earlier record.
    if (medium == Medium::Writing)
        writingGranted(record);
    else if (m_context.main() && medium)
        mediaGranted(record);
    m_context.layer.raise(
        session::UpdateIconsOfControlBar{m_context.fields.audioVideoGlobalObj, controlType});
}

void ControlTransfer::writingGranted(ControlRecord record)
{
    GlobalInfo& info = m_context.info;
    record.setWritingGiven();
    // With the session on, the name is emptied before the record is stored and confirmed, so both
    // carry no stream.
    if (info.IsSessionOn)
        record.setStreamName({});
    becomesOwn(record);
    info.setHasWrittingControl(true);
    if (info.IsSessionOn)
        confirm(record, info.P2PSlotAvilability);
    // With voice or picture in the record this event is left out, also for a presenter.
    const bool leads = info.isPresenter() || info.UserGroupType == "gl"_L1;
    if (leads && !record.may(Medium::Voice) && !record.may(Medium::Picture))
        m_context.layer.raise(session::AvSync{record});
}

void ControlTransfer::mediaGranted(const ControlRecord& record)
{
    // Goes out while the field still holds the earlier own record; AvSync follows once it is
    // replaced.
    if (record.isAbout(Medium::Picture))
        m_context.layer.raise(session::VideoControlTransfer{});
    becomesOwn(record);
    m_context.layer.raise(session::AvSync{record});
}

void ControlTransfer::SuccessfullyPublishStream(const ControlRecord& record)
{
    becomesOwn(record);
    GlobalInfo& info = m_context.info;
    // Here the rights are set, not added: a record about voice gives video false and audio true,
    // one about the picture gives both true. A record about nothing is treated like writing.
    if (record.about() && !record.isAbout(Medium::Writing)) {
        info.HasVideoControl = record.isAbout(Medium::Picture);
        info.HasAudioControl = true;
    } else {
        info.setHasWrittingControl(true);
    }
    const QString p2p = record.goesToPeers() ? u"true"_s : u"false"_s;
    confirm(record, p2p);

    const QString video = record.stateText(Medium::Picture);
    m_context.trace(u"\nSuccessfullyPublishStream StreamName: "_s + record.streamName() +
                    u" ,ControlType : "_s + record.type() + u" ,videoStatus: "_s +
                    (video.isEmpty() ? u"NoVideoControl"_s : video) + u" ,audioStatus: "_s +
                    record.stateText(Medium::Voice) + u" ,p2pStatus: "_s + p2p + u'\n');
}

// p2p is a Value because writingGranted() passes the flag itself and SuccessfullyPublishStream()
// the text "true" or "false".
void ControlTransfer::confirm(const ControlRecord& record, const Value& p2p) const
{
    m_context.callMain(u"TransferControlSuccessfully"_s,
                       {record.toRecord(), p2p, "", m_context.info.getNetGroupId()});
}

void ControlTransfer::UpdatePresenterViewAfterTransferControl(const Record& record, const Value& streams)
{
    // Counted first, so the numbers are renewed whoever got the control.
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

void ControlTransfer::TakebackUserControlUFS(const Record& told)
{
    const ControlRecord record(told);
    if (!m_context.isOwnId(record.user()))
        return;
    // Writing is answered at once. For audio and video the answer waits until
    // UnpublishSuccessful() is called.
    becomesOwn(record);
    if (record.isAbout(Medium::Writing)) {
        m_context.info.setHasWrittingControl(false);
        m_context.callMain(u"TakebackControlsSuccessfully"_s, {told, told.value(u"status")});
    } else if (record.about()) {
        // The rights are gone and the consent is closed before the event, so its listeners already
        // find the new state.
        takeMediaRights(record);
        m_uses.consent.close();
        m_context.layer.raise(session::ControlTakeBack{record});
    }
}

void ControlTransfer::UnpublishSuccessful(const ControlRecord& record)
{
    // After a takeback the flags are already false and this changes nothing; it counts when the
    // stream was stopped without one.
    takeMediaRights(record);
    m_context.callMain(u"TakebackControlsSuccessfully"_s, {record.toRecord(), ""});
}

void ControlTransfer::takeMediaRights(const ControlRecord& record)
{
    // Audio falls with either medium: taking the picture clears both rights, taking the voice
    // leaves the video right as it is.
    if (record.isAbout(Medium::Picture))
        m_context.info.HasVideoControl = false;
    m_context.info.HasAudioControl = false;
}

void ControlTransfer::UpdatePresenterViewAfterTakeback(const Record& told, const Value&, const Value& streams)
{
    ControlRecord record(told);
    const Value user = record.user();
    const QString controlType = record.type();
    // Done for any control type, and before the server's new list is counted.
    m_uses.videos.forget(user);
    m_uses.videos.countAvailableVideos(streams);
    if (record.isAbout(Medium::Picture))
        m_context.layer.raise(session::RemoveUserVideo{user.toInt()});
    m_uses.actions.updateParticipantControls(user, u"tkComp"_s, controlType, told.text(u"userSettings"), {});
    if (record.isAbout(Medium::Writing))
        m_context.layer.raise(session::WritingTaken{user});
    // Counts, rows and events above concern every client; what follows is for the user who lost
    // the control.
    if (!m_context.isOwnId(user))
        return;
    noteIosViewer(record);
    // Must come before the event, which reads the shared field.
    becomesOwn(record);
    m_context.layer.raise(
        session::UpdateIconsOfControlBar{m_context.fields.audioVideoGlobalObj, controlType});
    m_context.log(3207, {controlType, user.toText()});
    m_uses.watch.controlChanged();
}

void ControlTransfer::AttendeeDeniedVideoControlFS(const Value&, const Record& record)
{
    // Who refused is read from the record; the first argument is not used.
    m_uses.actions.updateParticipantControls(record.value(u"clientID"), u"attDeny"_s, {}, {}, record);
}

void ControlTransfer::UpdatePresenterViewAfterAudioVideoChange(const Value&, const Value& userId,
                                                               const QString& controlType, const Value&,
                                                               const QString& status, const Record& record)
{
    // Replaced before the event, so that listeners who read the field find the new state.
    if (m_context.isOwnId(userId))
        becomesOwn(record);
    m_context.layer.raise(session::ListUpdateControlAudioVideo{userId.toInt(), status});
    m_uses.actions.updateParticipantControls(userId, u"update"_s, controlType, record.text(u"userSettings"),
                                             record);
}

// An Android client serves viewers on an iPhone or iPad in another way.
void ControlTransfer::noteIosViewer(ControlRecord& record) const
{
    if (m_context.platform.device.osCode() == "android"_L1)
        record.setPadViewers(m_context.info.getIPadOSUser());
}

/*
 * Builds the objects that do the work of the control layer and passes operations on to them. They
 * share one LayerContext, which leads to the layer's fields, its events, the server calls and the
 * logger, so what one part writes into a field the others read. The server comes in through
 * ServerCalls, where parts register handlers while they are built; the classroom comes in through
 * the layer's methods. A lost connection ends what hung on it, while removeCLEventListenersSO()
 * also empties the data of the class.
 */
#include "session/controlslayer.h"

#include "base/singleinstance.h"
#include "session/bandwidth.h"
#include "session/bandwidthrecord.h"
#include "session/blocking.h"
#include "session/classend.h"
#include "session/classobjects.h"
#include "session/clockrelay.h"
#include "session/consentrequest.h"
#include "session/controlrequests.h"
#include "session/controltransfer.h"
#include "session/downloadcheck.h"
#include "session/events.h"
#include "session/findingbandwidth.h"
#include "session/join.h"
#include "session/mediareports.h"
#include "session/noresponsewatch.h"
#include "session/participantactions.h"
#include "session/participants.h"
#include "session/peervoices.h"
#include "session/phoneviewers.h"
#include "session/pollrelay.h"
#include "session/presence.h"
#include "session/receiverlatencyinfo.h"
#include "session/signout.h"
#include "session/silentattendees.h"
#include "session/streamlist.h"
#include "session/userexplog.h"
#include "session/vcstatus.h"
#include "session/videocount.h"
#include "session/viewerdetails.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

using namespace Qt::StringLiterals;

// Who does the work, in the order in which they need each other.
struct ControlsLayer::Parts
{
    // Only context and downloads are set here, the other members by their defaults below. The
    // initialisers still run in the order of declaration, so calls exists before the context that
    // takes it, and the context before the downloads.
    Parts(ControlsLayer& layer, const SessionServices& services)
        : context{services, layer, layer, calls}, downloads{context, layer, u"Bw Check"_s}
    {
        // Runs at the end of every onBWDone, with or without a rate. The field is empty when no
        // measurement runs, for instance after a lost connection. The local shared_ptr keeps the
        // object alive should showMessage() lead to the field being reset.
        downloads.onDone = [this] {
            if (const auto running = context.fields.findingBandwidth)
                running->showMessage();
        };
        // The handler and the lambda above keep the address of Parts, so it must stay where it was
        // built; it lives on the heap behind m_parts and is not moved.
        context.calls.take(u"getExtraUserDetailsFromClient"_s, this, &Parts::getExtraUserDetailsFromClient);
    }

    void getExtraUserDetailsFromClient(const Value& viewerId, const Value& userId)
    {
        sendDetailsToViewer(context, viewerId, userId, bandwidth.up(), bandwidth.down());
    }

    // Participants and the control record stay until the next join fills them anew.
    void connectionLost()
    {
        consent.close();
        watch.stop();
        // From here until a join fills it again, openLog() and the shared poll object calls do
        // nothing and rcvrLatInfo() gives null. A pointer taken from rcvrLatInfo() must not be
        // kept beyond this.
        objects.reset();
        // Drops this layer's share only: whoever copied the shared_ptr still holds the monitor.
        context.fields.streamingMonitor.reset();
        context.fields.findingBandwidth.reset(); // it would wait for ever
        context.fields.pollReceiverArray.clear();
        context.fields.userServerID.clear(); // the next one is no second sign-in
    }

    void classIsOver()
    {
        context.log(8007, {u"SessionEnd"_s});
        // Closed before ClassOvered goes out, so that no listener runs while the consent is still
        // open.
        consent.close();
        context.layer.raise(session::ClassOvered{});
    }

    // Members are built from top to bottom and destroyed the other way round. Each is handed only
    // members that stand above it, so moving one above a part it uses would give it an object that
    // does not exist yet.
    ServerCalls calls;
    LayerContext context;
    Bandwidth bandwidth{context};
    DownloadCheck downloads;
    BitRateControl bitRate{context, bandwidth};
    ControlRequests requests{context};
    VCstatus status{context};
    NoResponseWatch watch{context, status};
    ConsentRequest consent{context, requests, watch};
    PhoneViewers phones{context, requests};
    Participants participants{context, phones};
    ParticipantActions actions{participants};
    VideoCount videos{context};
    ControlTransfer transfer{context, {actions, videos, consent, watch}};
    SilentAttendees silent{context, {participants, actions, requests, status}};
    StreamList streams{context};
    PeerVoices voices{context};
    PollRelay polls{context};
    SignOut signOut{context, bitRate};
    Presence presence{context, {participants, actions, videos, polls, consent, signOut}};
    Blocking blocking{context, actions, consent};
    ClockRelay clock{context};
    MediaReports reports{context};
    ClassEnd end{context, [this] { classIsOver(); }};
    // Empty while the parts are built. The record and the join below therefore get the optional
    // itself and not its content.
    std::optional<ClassObjects> objects; // from a join until its connection is lost
    BandwidthRecord record{context, objects};
    Join join{context, {participants, videos, phones, status, bandwidth, objects}};
    UserExpLog experience{context, bandwidth, status};
};

ControlsLayer::ControlsLayer(const SessionServices& services)
{
    // A second layer is refused before any part exists, so the failed attempt leaves no handlers
    // behind.
    if (SingleInstance<ControlsLayer>::exists())
        throw std::logic_error("Can't Instantiate this class");
    // m_parts is null until all parts are built. Their constructors may keep a reference to the
    // layer but must not call its methods that go through m_parts, such as getUpBandwidth().
    m_parts = std::make_unique<Parts>(*this, services);
}
// Stands here because Parts is complete only in this file, and unique_ptr needs the complete type
// to delete it.
ControlsLayer::~ControlsLayer() = default;

ControlsLayer& ControlsLayer::getInstance() { return SingleInstance<ControlsLayer>::get(); }
void ControlsLayer::destroyInstance() { SingleInstance<ControlsLayer>::destroy(); }

const ServerCalls& ControlsLayer::serverCalls() const { return m_parts->calls; }

void ControlsLayer::connectionLost() { m_parts->connectionLost(); }

// A lost connection leaves the participants, the names and the video counts for a rejoin; here
// they go as well. As it begins with connectionLost(), calling it after a loss that was already
// handled is fine.
void ControlsLayer::removeCLEventListenersSO()
{
    connectionLost();
    m_parts->bitRate.cancelDelays();
    m_parts->participants.clear();
    userServerID.clear();
    // The field gets a new empty record. The old one is not emptied in place, since records are
    // handles and others may still hold it.
    audioVideoGlobalObj = {};
    usersDetails = {};
    dicIdToNames.clear();
    dicVidCount.clear();
    dicVideoInProgress.clear();
}

void ControlsLayer::writeLogs(const QString& line, bool important, bool trace, bool debuggerTrace)
{
    m_parts->context.logger.writeInfo(line, important, trace, debuggerTrace);
}
void ControlsLayer::log(int code, const QStringList& fields) { m_parts->context.log(code, fields); }

void ControlsLayer::openLog()
{
    // Before a join and after a lost connection the request is dropped, not kept for later.
    if (m_parts->objects)
        m_parts->objects->openLog();
}

// Belongs to the consent part: don't keep the reference beyond destroyInstance().
AttendeeControlAcceptor& ControlsLayer::acceptor() { return m_parts->consent.acceptor; }

bool ControlsLayer::requestVideoControlAccessFromAttendee(const ControlRecord& record)
{
    return m_parts->requests.requestVideoControlAccessFromAttendee(record);
}
bool ControlsLayer::UserControlUFC(const ControlRecord& record)
{
    return m_parts->requests.UserControlUFC(record);
}
void ControlsLayer::UserAudioVideoStatus(const ControlRecord& record)
{
    m_parts->requests.UserAudioVideoStatus(record);
}
// This and UnpublishSuccessful() report to the server what became of the stream, with
// TransferControlSuccessfully and TakebackControlsSuccessfully.
void ControlsLayer::SuccessfullyPublishStream(const ControlRecord& record)
{
    m_parts->transfer.SuccessfullyPublishStream(record);
}
void ControlsLayer::UnpublishSuccessful(const ControlRecord& record)
{
    m_parts->transfer.UnpublishSuccessful(record);
}
void ControlsLayer::ReceiveStreams(int userId, bool p2p) { m_parts->requests.ReceiveStreams(userId, p2p); }
void ControlsLayer::leavePeers() { m_parts->bitRate.leavePeers(); }
// The server reaches the same handler by name; this is the way in for the classroom.
void ControlsLayer::TransferUserControlUFS(const Record& record, const QString& controlType,
                                           const QString& p2pStatus, const QString& streamBase)
{
    m_parts->transfer.TransferUserControlUFS(record, controlType, p2pStatus, streamBase);
}
void ControlsLayer::updateParticipantControls(const Value& userId, const QString& action,
                                              const QString& controlType, const QString& userSettings,
                                              const Value& data)
{
    m_parts->actions.updateParticipantControls(userId, action, controlType, userSettings, data);
}

std::optional<Record> ControlsLayer::participant(const Value& userId) const
{
    // Somebody who is not in the list gives nullopt, not an empty record. The record found is a
    // handle, so a change to it shows in the list too.
    const auto entry = m_parts->participants.find(userId);
    return entry ? std::optional(entry->record(u"userInfo")) : std::nullopt;
}

// Nothing is closed on this side: it logs and tells both servers, the main one first. The local
// end goes through SessionEnd().
void ControlsLayer::SessionEndUFC()
{
    log(8008, {u"SessionEndUFC"_s});
    m_parts->context.callMain(u"SessionEnd"_s);
    m_parts->context.callStreaming(u"SessionEnd"_s);
}
void ControlsLayer::SessionEnd() { m_parts->end.SessionEnd(); }
void ControlsLayer::LoginIntoSession() { m_parts->clock.LoginIntoSession(); }
void ControlsLayer::SendTimerUpdate(const QString& seconds) { m_parts->clock.SendTimerUpdate(seconds); }
void ControlsLayer::syncAllTimers(bool skip)
{
    if (!skip)
        m_parts->clock.syncAllTimers();
}
void ControlsLayer::BroadCastOnlineMessage(const QString& userId)
{
    m_parts->context.callMain(u"BroadCastOnlineMessage"_s, {userId});
}

void ControlsLayer::createPollSharedObject()
{
    // The shared poll object lives in the class objects, so outside a joined class this and
    // nullifyPollSharedObject() do nothing and report nothing.
    if (m_parts->objects)
        m_parts->objects->pollSharing.createPollSharedObject();
}
void ControlsLayer::nullifyPollSharedObject()
{
    if (m_parts->objects)
        m_parts->objects->pollSharing.nullifyPollSharedObject();
}
bool ControlsLayer::sendPollAnswerToPresenter(int userId, const QString& publisherId, int option, int pollId)
{
    return m_parts->polls.sendPollAnswerToPresenter(userId, publisherId, option, pollId);
}
// The unnamed int, ownId in the header, is ignored.
void ControlsLayer::fillPollArray(const QString& answererId, int, const QString& option,
                                  const QString& userName)
{
    m_parts->polls.fillPollArray(answererId, option, userName);
}

// One Bandwidth object holds both rates. DownloadCheck writes the down rate through
// setDownBandwidth(), and the details sent to a viewer read both.
double ControlsLayer::getUpBandwidth() const { return m_parts->bandwidth.up(); }
void ControlsLayer::setUpBandwidth(double kbps) { m_parts->bandwidth.setUp(kbps); }
double ControlsLayer::getDownBandwidth() const { return m_parts->bandwidth.down(); }
void ControlsLayer::setDownBandwidth(double kbps) { m_parts->bandwidth.setDown(kbps); }
ReceiverLatencyInfo* ControlsLayer::rcvrLatInfo() const
{
    // The caller doesn't own it and should test for null at each use.
    return m_parts->objects ? m_parts->objects->rcvrLatInfo.get() : nullptr;
}

// These questions go to BitRateControl, which was built on the same Bandwidth that the setters
// above write to.
bool ControlsLayer::isUserVideoPublisher() const { return m_parts->bitRate.isUserVideoPublisher(); }
bool ControlsLayer::isUserAudioPublisher() const { return m_parts->bitRate.isUserAudioPublisher(); }
bool ControlsLayer::isOneOnOneSession() const { return m_parts->bitRate.isOneOnOneSession(); }
bool ControlsLayer::publishAsLowAsPossible() const { return m_parts->bitRate.publishAsLowAsPossible(); }
double ControlsLayer::getMaxStreamBwLimit() const { return m_parts->bitRate.getMaxStreamBwLimit(); }
BwDistribution ControlsLayer::getBwDistribution(double kbps, bool video, bool audio, bool lowering) const
{
    return m_parts->bitRate.getBwDistribution(kbps, video, audio, lowering);
}
void ControlsLayer::startUpgradeMode() { m_parts->bitRate.startUpgradeMode(); }
void ControlsLayer::ownLineCarries(double kbps) { m_parts->bitRate.ownLineCarries(kbps); }

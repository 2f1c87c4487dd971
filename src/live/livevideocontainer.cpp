#include "live/livevideocontainer.h"

#include "base/writing.h"
#include "frame/litewindowbox.h"
#include "live/owndevices.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/p2pconnection.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

VideoRoster::Person personIn(const Record& user)
{
    return {user.text(u"userID"), user.text(u"userName"), user.text(u"userType"),
            user.flag(u"isIPadUserExist")};
}
bool isStopped(const Record& entry) { return entry.text(u"videoStatus") == "videoStopped"_L1; }

// A presenter who can't has his place all the same.
bool maySend(const Record& user)
{
    return user.text(u"userType") == "p"_L1 || user.flag(u"userVideo") || user.flag(u"userAudio");
}

rtmp::Connection* ifConnected(rtmp::Connection* connection)
{
    return connection && connection->isConnected() ? connection : nullptr;
}

} // namespace

LiveVideoContainer::LiveVideoContainer(const WindowContext& context, media::Engine& engine,
                                       std::shared_ptr<OwnDevices> devices)
    : m_services(context.services), m_controls(context.controls), m_streaming(context.streaming),
      m_frame(*context.frame), m_devices(std::move(devices)), m_roster(m_services.info),
      m_streams({m_services, m_controls, m_streaming}, engine),
      m_statistics({m_services, m_controls, m_roster, m_streams}),
      m_view(m_services.platform.scheduler, m_frame, m_roster, m_services.info.UserID)
{
    m_frame.allowMaximize = false; // it follows the shared records
    VideoReceivingContainer& own = m_roster.stack.own();
    own.id = QString::number(m_services.info.UserID);
    own.setName(m_services.texts.text(u"alYou"_s));
    m_roster.stack.nobody().showStopped(m_services.texts.text(u"DVVidNotAvailable"_s));

    connect(m_devices.get(), &OwnDevices::pictureChanged, this,
            [this] { m_roster.stack.own().setOwnPicture(m_devices->picture()); });
    m_roster.onUserRemoved = [this] { checkMyOwnVideo(); };
    m_roster.onNumberOfVideos = [this] { raise<NumAllVideosChanged>(); };
    m_roster.onPlayPause = [this](VideoReceivingContainer& holder, bool paused) {
        setPaused(holder, paused);
    };
    m_roster.strip.on<ShowVideo>(this, [this](const ShowVideo& chosen) {
        m_controls.log(3768, {chosen.userID, chosen.userName});
        m_roster.choose(chosen.userID);
    });
    m_roster.inset.onPlaced = [this](const QString& corner) { m_controls.log(3769, {corner}); };
    m_view.onAllStreamsReceived = [this] { allStreamsReceived(); };
    m_view.onLarge = [this](const QString& userId) { createMaximizedViewNew(userId); };
    hearOthers();
    hearOwn();
    hearFrame();
}

void LiveVideoContainer::hearOthers()
{
    m_controls.on<session::VideoReceive>(this, [this](const session::VideoReceive& event) {
        receiveVideo(event.stream);
        if (++m_receiveEvents == event.numberOfVideoStreams)
            allStreamsReceived();
    });
    m_controls.on<session::AudioReceive>(
        this, [this](const session::AudioReceive& event) { receiveAudio(event.stream); });
    m_controls.on<session::AudioVideoStopped>(this, [this](const session::AudioVideoStopped& event) {
        m_idleUsers.push_back(event.user);
        if (m_hadAllStreams)
            showIdleUsers();
    });
    m_controls.on<session::ListUpdateControlAudioVideo>(
        this, [this](const session::ListUpdateControlAudioVideo& event) { videoPausedOrResumed(event); });
    m_controls.on<session::PresenterDenied>(
        this, [this](const session::PresenterDenied& event) { presenterDenied(event.user); });
    m_controls.on<session::RemoveUserVideo>(this, [this](const session::RemoveUserVideo& event) {
        m_roster.removeUserVideo(QString::number(event.userID));
    });
    m_controls.on<session::SomeClientBlockedByPresenter>(
        this, [this](const session::SomeClientBlockedByPresenter& event) { removeUser(event.userID); });
    m_controls.on<session::OtherUserGroupChange>(
        this, [this](const session::OtherUserGroupChange& event) { removeUser(event.user.text(u"userID")); });
    m_controls.on<session::RemoveOfflineUserInfo>(this, [this](const session::RemoveOfflineUserInfo& event) {
        removeUser(event.user.text(u"userID"));
    });
    m_controls.on<session::P2pUserDisconnect>(
        this, [this](const session::P2pUserDisconnect& event) { m_streams.leavePeers(event.streamName); });
    m_streaming.on<session::StreamControlInfoFromFMS>(
        this, [this](const session::StreamControlInfoFromFMS& event) {
            m_streams.dictMetaData.insert_or_assign(event.info.text(u"userID"), event.info);
        });
}

void LiveVideoContainer::hearOwn()
{
    m_controls.on<session::GetUpdatedUserID>(
        this, [this] { m_roster.stack.own().id = QString::number(m_services.info.UserID); });
    m_controls.on<session::VideoControlTransfer>(this, [this] { m_roster.countOwnVideo(true); });
    m_controls.on<session::AvSync>(this, [this] { ownStatusChanged(); });
    // By now the publisher has tried the camera, and the record says whether there is a picture.
    m_controls.on<session::UpdateIconsOfControlBar>(this, [this] { ownStatusChanged(); });
    m_controls.on<session::ClassOvered>(this, [this] { m_roster.closeCPUsrInfoAlrt(); });
    m_controls.on<session::ControlTakeBack>(this, [this] {
        ownVideoTaken();
        if (m_controls.audioVideoGlobalObj.text(u"controlType") == "video"_L1)
            m_roster.countOwnVideo(false);
    });
    m_controls.on<session::BlockedByPresenterForLiveVideo>(this, [this] {
        ownVideoTaken();
        m_roster.countOwnVideo(false);
    });
}

void LiveVideoContainer::hearFrame()
{
    m_frame.on<LiteWindowBoxEvent::Maximize>(this, [this] { m_view.maximized(); });
    m_frame.on<LiteWindowBoxEvent::MaximizeEffectEnd>(this,
                                                      [this] { createMaximizedViewNew(m_view.idToUse()); });
    m_frame.on<LiteWindowBoxEvent::Restore>(this, [this] { m_view.restored(); });
    m_frame.on<LiteWindowBoxEvent::RestoreEffectEnd>(this, [this] {
        m_roster.restore();
        m_roster.inset.setMyContainerToDefault();
        checkMyOwnVideo();
    });
}

void LiveVideoContainer::createMaximizedViewNew(const QString& userId)
{
    m_roster.maximize(userId);
    raise<MinimizeAllFromReceivingLayer>(); // whatever lies over it
    m_services.info.setMaxViewValue(true);
}

QUrl LiveVideoContainer::view() const { return QUrl(u"qrc:/Classroom/Live/VideoWindow.qml"_s); }

void LiveVideoContainer::createFSO()
{
    rtmp::Connection* const connection = ifConnected(m_services.info.FMSConnection);
    if (!connection)
        return;
    dropWhoLeft();
    followOwnRight();
    if (auto* const group = m_services.info.P2PConnection; isConnected(group)) {
        group->off<P2pClosed>(this); // it may be the same group as before
        group->on<P2pClosed>(this, [this] { m_streams.leavePeers(); });
    }
    m_viewRecords = connection->sharedObject(u"rec_receivingFSO"_s);
    m_viewRecords->onSync = [this](const rtmp::Sync& sync) { m_view.take(*m_viewRecords, sync); };
    m_sizeRecords = connection->sharedObject(u"videoSizeFSO"_s);
    m_sizeRecords->onSync = [this](const rtmp::Sync& sync) {
        Record sizes;
        for (const QString& slot : m_sizeRecords->slotNames())
            sizes.set(slot, m_sizeRecords->value(slot));
        ValueList changed;
        for (const auto& change : sync.changes)
            changed.push_back(change.slot);
        m_services.info.setVideoSizeResult(sizes);
        m_services.info.setVideoSizeChangeList(changed);
        raise<VideoSizeFSOEvent>();
    };
}

// Nobody told us of those who went while the connection was lost, or whose controls were taken back.
void LiveVideoContainer::dropWhoLeft()
{
    const auto isHere = [&others = m_controls.participantColl](const QString& id) {
        return others && others->indexWhere([&](const Record& entry) {
            const Record user = entry.record(u"userInfo");
            return sameId(user.value(u"userID"), id) && maySend(user);
        }) >= 0;
    };
    QStringList gone;
    for (const auto& holder : m_roster.stack.all()) {
        if (!holder->isOwn() && !holder->isNobody() && !isHere(holder->id))
            gone.append(holder->id);
    }
    for (const QString& id : gone)
        m_roster.removeUserVideo(id);
    m_streams.keepOnly(isHere);
}

void LiveVideoContainer::followOwnRight()
{
    const bool mayBeSeen = m_services.info.HasVideoControl;
    if (!mayBeSeen)
        ownVideoTaken();
    m_roster.countOwnVideo(mayBeSeen);
}

void LiveVideoContainer::connectionLost()
{
    m_viewRecords.reset();
    m_sizeRecords.reset();
}

void LiveVideoContainer::disconnectFso()
{
    m_controls.off(this);
    m_streaming.off(this);
    m_roster.closeCPUsrInfoAlrt();
    m_view.beginAnew();
    connectionLost();
}

void LiveVideoContainer::setPaused(VideoReceivingContainer& holder, bool paused)
{
    holder.setPaused(paused);
    m_roster.handleReceivingVideos();
    if (!holder.myNs)
        return;
    m_controls.log(paused ? 3766 : 3765, {holder.id, holder.userType});
    if (!paused)
        m_roster.closeCPUsrInfoAlrt();
}

// The line may be too slow for his video. The user is told once in each class.
void LiveVideoContainer::judge(VideoReceivingContainer& holder)
{
    holder.quality = std::make_unique<ReceiverQuality>(
        ReceiverQuality::Uses{m_services, m_controls, m_streaming}, ReceiverQuality::Of::Video);
    holder.quality->onVideo = [this, &holder](bool paused) {
        setPaused(holder, paused);
        if (!paused || m_services.info.getIsUsrInfoAlrtShown())
            return;
        m_services.info.setIsUsrInfoAlrtShown(true);
        m_roster.setAlertShown(true);
    };
}

void LiveVideoContainer::receiveVideo(const Record& entry)
{
    if (entry.text(u"groupID") != m_services.info.UserGroupID)
        return;
    const QString stream = entry.text(u"stream");
    const auto play = [&](VideoReceivingContainer& holder) {
        if (isStopped(entry))
            showStopped(holder);
        else
            holder.start();
        m_streams.receiveFMSVideo(holder, stream);
    };
    if (auto* holder = m_roster.findVideoByUserId(entry.text(u"userID"))) {
        holder->isIPadUserExist = entry.flag(u"isIPadUserExist");
        play(*holder);
        m_roster.handleReceivingVideos();
    } else {
        m_roster.addNewVideo(personIn(entry), [&](VideoReceivingContainer& added) {
            judge(added);
            play(added);
        });
    }
}

void LiveVideoContainer::receiveAudio(const Record& entry)
{
    if (entry.text(u"groupID") != m_services.info.UserGroupID)
        return;
    auto* const holder = m_roster.findVideoByUserId(entry.text(u"userID"));
    const bool hasCamera = entry.text(u"streamType") == "video"_L1 && isStopped(entry);
    if (hasCamera && !holder) { // he has a tile, which says so
        addStopped(entry, entry.text(u"stream"));
        return;
    }
    if (holder) {
        holder->play(nullptr); // he is heard through his new stream
        showStopped(*holder);
    }
    m_streams.receiveAudio(entry);
}

void LiveVideoContainer::addStopped(const Record& user, const QString& stream)
{
    m_roster.addNewVideo(personIn(user), [&](VideoReceivingContainer& holder) {
        judge(holder);
        showStopped(holder);
        m_streams.receiveFMSVideo(holder, stream);
    });
}

void LiveVideoContainer::showStopped(VideoReceivingContainer& holder) const
{
    const auto& texts = m_services.texts;
    holder.showStopped(holder.isOwn() ? texts.text(u"DVYouStoppedVid"_s)
                                      : isolated(holder.name()) + u' ' + texts.text(u"DVStoppedVid"_s));
}

void LiveVideoContainer::videoPausedOrResumed(const session::ListUpdateControlAudioVideo& change)
{
    auto* const holder = m_roster.findVideoByUserId(QString::number(change.userID));
    if (!holder || holder->isOwn())
        return;
    if (change.status == "videoStopped"_L1)
        showStopped(*holder);
    else if (change.status == "videoStarted"_L1)
        holder->start();
}

// Those who came with camera and microphone off have their tile too.
void LiveVideoContainer::showIdleUsers()
{
    for (const Record& user : std::exchange(m_idleUsers, {})) {
        const bool isOfMyGroup = user.text(u"groupID") == m_services.info.UserGroupID;
        if (isOfMyGroup && !m_roster.findVideoByUserId(user.text(u"userID")))
            addStopped(user);
    }
}

void LiveVideoContainer::presenterDenied(const Record& presenter)
{
    if (m_services.info.isPresenter())
        return;
    bool isHere = false;
    for (const auto& holder : m_roster.stack.all()) {
        if (holder->userType != "p"_L1)
            continue;
        showStopped(*holder);
        isHere = true;
    }
    if (!isHere)
        addStopped(presenter);
}

void LiveVideoContainer::removeUser(const QString& userId)
{
    std::erase_if(m_idleUsers, [&](const Record& user) { return sameId(user.value(u"userID"), userId); });
    m_roster.removeUserVideo(userId);
    m_streams.forget(userId);
}

void LiveVideoContainer::allStreamsReceived()
{
    m_receiveEvents = 0;
    m_view.allStreamsReceived();
    m_hadAllStreams = true;
    showIdleUsers();
    m_roster.presenterFirst();
    m_roster.handleReceivingVideos();
}

bool LiveVideoContainer::ownVideoRuns() const
{
    const Record& control = m_controls.audioVideoGlobalObj;
    return m_devices->hasCamera() && control.text(u"controlType") == "video"_L1 &&
           control.text(u"videoStatus") == "videoStarted"_L1;
}

void LiveVideoContainer::ownStatusChanged()
{
    VideoReceivingContainer& own = m_roster.stack.own();
    const QString status = m_controls.audioVideoGlobalObj.text(u"videoStatus");
    if (status.isEmpty() || status == "videoStopped"_L1) {
        showStopped(own);
    } else if (ownVideoRuns()) {
        own.start();
        const bool isBig = m_roster.isMaximized() ? m_roster.idOfBigContainerGlobal() == own.id
                                                  : m_roster.numberOfStreams() == 0;
        if (isBig)
            m_roster.showOnTop(own);
        else if (!m_roster.isMaximized())
            m_roster.inset.setMyContainerToDefault();
    }
}

// With nobody else to see, the own video takes the window.
void LiveVideoContainer::checkMyOwnVideo()
{
    const Record& control = m_controls.audioVideoGlobalObj;
    const QString status = control.text(u"videoStatus");
    if (m_roster.isMaximized() || m_roster.stack.hasUsers() || !m_devices->hasCamera() ||
        control.text(u"controlType") != "video"_L1 || status.isEmpty())
        return;
    VideoReceivingContainer& own = m_roster.stack.own();
    if (status == "videoStopped"_L1)
        showStopped(own);
    else
        own.start();
    m_roster.showOnTop(own);
}

void LiveVideoContainer::ownVideoTaken()
{
    m_roster.hideOwn();
    m_roster.closeCPUsrInfoAlrt();
}

#include "live/othertiles.h"

#include "base/writing.h"
#include "live/receivedstreams.h"
#include "live/videoroster.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/p2pconnection.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"
#include "shell/groupof.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

bool isStopped(const Record& entry)
{
    return ControlRecord(entry).state(Medium::Picture) == ControlRecord::Off;
}

// A presenter who can't has his place all the same.
bool maySend(const Record& user)
{
    const ControlRecord told = ControlRecord::ofUser(user);
    return user.text(u"userType") == "p"_L1 || told.may(Medium::Picture) || told.may(Medium::Voice);
}

} // namespace

OtherTiles::OtherTiles(const Uses& uses) : m_uses(uses)
{
    m_uses.roster.onPlayPause = [this](VideoReceivingContainer& tile, bool paused) {
        setPaused(tile, paused);
    };
    hearWhoSends();
    hearWhoGoes();
    hearStreams();
}

void OtherTiles::hearWhoSends()
{
    ControlsLayer& controls = m_uses.controls;
    controls.on<session::VideoReceive>(
        m_life, [this](const session::VideoReceive& event) { receiveVideo(event.stream); });
    controls.on<session::PageAwaited>(
        m_life, [this](const session::PageAwaited& event) { m_uses.roster.makeRoom(event.isAwaited); });
    controls.on<session::AllStreamsListed>(m_life, [this] {
        m_hadAllStreams = true;
        showIdleUsers();
    });
    controls.on<session::AudioReceive>(
        m_life, [this](const session::AudioReceive& event) { receiveAudio(event.stream); });
    controls.on<session::AudioVideoStopped>(m_life, [this](const session::AudioVideoStopped& event) {
        m_idleUsers.push_back(event.user);
        if (m_hadAllStreams)
            showIdleUsers();
    });
    controls.on<session::PresenterDenied>(
        m_life, [this](const session::PresenterDenied& event) { presenterDenied(event.user); });
    controls.on<session::ListUpdateControlAudioVideo>(
        m_life, [this](const session::ListUpdateControlAudioVideo& event) {
            auto* const tile = m_uses.roster.findVideoByUserId(QString::number(event.userID));
            if (!tile || tile->isOwn())
                return;
            const auto state = ControlRecord::stateOf(Medium::Picture, event.status);
            if (state != ControlRecord::Never)
                show(*tile, state == ControlRecord::On ? Picture::Running : Picture::Stopped);
        });
}

void OtherTiles::hearWhoGoes()
{
    ControlsLayer& controls = m_uses.controls;
    controls.on<session::ClassOvered>(m_life, [this] { m_uses.roster.closeCPUsrInfoAlrt(); });
    controls.on<session::RemoveUserVideo>(m_life, [this](const session::RemoveUserVideo& event) {
        m_uses.roster.removeUserVideo(QString::number(event.userID));
    });
    controls.on<session::SomeClientBlockedByPresenter>(
        m_life, [this](const session::SomeClientBlockedByPresenter& event) { remove(event.userID); });
    controls.on<session::OtherUserGroupChange>(
        m_life, [this](const session::OtherUserGroupChange& event) { remove(event.user.text(u"userID")); });
    controls.on<session::RemoveOfflineUserInfo>(
        m_life, [this](const session::RemoveOfflineUserInfo& event) { remove(event.user.text(u"userID")); });
    controls.on<session::OwnGroupChange>(m_life, [this] {
        keepOnlyMyGroup();
        const GlobalInfo& info = m_uses.services.info;
        m_uses.controls.ReceiveStreams(info.UserID, info.UserP2PStatus == 2);
    });
}

void OtherTiles::hearStreams()
{
    m_uses.controls.on<session::P2pUserDisconnect>(m_life, [this](const session::P2pUserDisconnect& event) {
        m_uses.streams.leavePeers(event.streamName);
    });
    m_uses.streaming.on<session::StreamControlInfoFromFMS>(
        m_life, [this](const session::StreamControlInfoFromFMS& event) {
            m_uses.streams.dictMetaData.insert_or_assign(event.info.text(u"userID"), event.info);
        });
}

void OtherTiles::leave()
{
    m_uses.controls.off(m_life);
    m_uses.streaming.off(m_life);
    m_uses.roster.closeCPUsrInfoAlrt();
}

void OtherTiles::keepOnlyMyGroup()
{
    const auto isHere = [this](const QString& id) {
        const auto user = m_uses.controls.participant(id);
        return user && groupOf(*user) == m_uses.services.info.UserGroupID && maySend(*user);
    };
    m_uses.roster.keepOnly(isHere);
    m_uses.streams.keepOnly(isHere);
}

void OtherTiles::joined()
{
    keepOnlyMyGroup();
    for (const auto& tile : m_uses.roster.stack.all()) {
        if (const auto user = m_uses.controls.participant(tile->id))
            called(*user);
    }
    if (auto* const group = m_uses.services.info.P2PConnection; isConnected(group))
        group->onClosed(m_life, [this] { m_uses.streams.leavePeers(); });
}

void OtherTiles::receiveVideo(const Record& entry)
{
    if (groupOf(entry) != m_uses.services.info.UserGroupID)
        return;
    const Picture picture = isStopped(entry) ? Picture::Stopped : Picture::Running;
    const QString stream = entry.text(u"stream");
    auto* const tile = m_uses.roster.findVideoByUserId(entry.text(u"userID"));
    if (!tile)
        return add(entry, picture, stream);
    tile->isIPadUserExist = entry.flag(u"isIPadUserExist");
    show(*tile, picture);
    m_uses.streams.receiveFMSVideo(*tile, stream);
    m_uses.roster.handleReceivingVideos();
}

void OtherTiles::receiveAudio(const Record& entry)
{
    if (groupOf(entry) != m_uses.services.info.UserGroupID)
        return;
    auto* const tile = m_uses.roster.findVideoByUserId(entry.text(u"userID"));
    const bool hasCamera =
        ControlRecord::mediumOf(entry.text(u"streamType")) == Medium::Picture && isStopped(entry);
    if (hasCamera && !tile) // he has a place, which says so
        return add(entry, Picture::Stopped, entry.text(u"stream"));
    if (tile) {
        tile->play(nullptr); // he is heard through his new stream
        show(*tile, Picture::Stopped);
    }
    m_uses.streams.receiveAudio(entry);
}

void OtherTiles::add(const Record& user, Picture picture, const QString& stream)
{
    // A stream keeps the name that he had when it began.
    const Record present = m_uses.controls.participant(user.text(u"userID")).value_or(user);
    const VideoRoster::Person person{user.text(u"userID"), readName(present.text(u"userName")),
                                     user.text(u"userType"), user.flag(u"isIPadUserExist")};
    m_uses.roster.addNewVideo(person, [&](VideoReceivingContainer& tile) {
        judge(tile);
        show(tile, picture);
        m_uses.streams.receiveFMSVideo(tile, stream);
    });
}

void OtherTiles::show(VideoReceivingContainer& tile, Picture picture) const
{
    const auto says = [&](const QString& key) {
        return isolated(tile.name()) + u' ' + m_uses.services.texts.text(key);
    };
    if (picture == Picture::Running)
        tile.start();
    else if (picture == Picture::Missing)
        tile.showMissing(says(u"DVNoPicture"_s));
    else
        tile.showStopped(says(u"DVStoppedVid"_s));
}

void OtherTiles::called(const Record& user)
{
    const QString id = user.text(u"userID"), name = user.text(u"userName");
    auto* const tile = m_uses.roster.findVideoByUserId(id);
    if (!tile || tile->isOwn() || tile->name() == name)
        return;
    tile->setName(name);
    m_uses.roster.strip.rename(id, name);
    if (!tile->isPlaying())
        show(*tile, tile->isMissing() ? Picture::Missing : Picture::Stopped); // which says who
}

// Those who came with camera and microphone off.
void OtherTiles::showIdleUsers()
{
    for (const Record& user : std::exchange(m_idleUsers, {})) {
        const bool isOfMyGroup = groupOf(user) == m_uses.services.info.UserGroupID;
        if (isOfMyGroup && !m_uses.roster.findVideoByUserId(user.text(u"userID")))
            add(user, Picture::Stopped);
    }
}

void OtherTiles::presenterDenied(const Record& presenter)
{
    if (m_uses.services.info.isPresenter())
        return;
    bool isHere = false;
    for (const auto& tile : m_uses.roster.stack.all()) {
        if (tile->userType != "p"_L1)
            continue;
        show(*tile, Picture::Stopped);
        isHere = true;
    }
    if (!isHere)
        add(presenter, Picture::Stopped);
}

void OtherTiles::remove(const QString& userId)
{
    std::erase_if(m_idleUsers, [&](const Record& user) { return sameId(user.value(u"userID"), userId); });
    m_uses.roster.removeUserVideo(userId);
    m_uses.streams.forget(userId);
}

// The line may be too slow for his video. The user is told once in each class.
void OtherTiles::judge(VideoReceivingContainer& tile)
{
    tile.quality = std::make_unique<ReceiverQuality>(
        ReceiverQuality::Uses{m_uses.services, m_uses.controls, m_uses.streaming},
        ReceiverQuality::Of::Video);
    tile.quality->onVideo = [this, &tile](bool paused) {
        setPaused(tile, paused);
        GlobalInfo& info = m_uses.services.info;
        if (!paused || info.getIsUsrInfoAlrtShown())
            return;
        info.setIsUsrInfoAlrtShown(true);
        m_uses.roster.setAlertShown(true);
    };
    tile.quality->onNoPicture = [this, &tile] {
        if (tile.isPlaying() && tile.receivesVideo())
            show(tile, Picture::Missing);
    };
}

void OtherTiles::setPaused(VideoReceivingContainer& tile, bool paused)
{
    tile.setPaused(paused);
    m_uses.roster.handleReceivingVideos();
    if (!tile.myNs)
        return;
    m_uses.controls.log(paused ? 3766 : 3765, {tile.id, tile.userType});
    if (!paused)
        m_uses.roster.closeCPUsrInfoAlrt();
}

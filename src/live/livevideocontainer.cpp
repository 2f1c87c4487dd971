#include "live/livevideocontainer.h"

#include "frame/litewindowbox.h"
#include "live/layoutslots.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/participants.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

LiveVideoContainer::LiveVideoContainer(const WindowContext& context, media::Engine& engine,
                                       std::shared_ptr<OwnDevices> devices)
    : m_services(context.services), m_controls(context.controls), m_frame(*context.frame),
      m_roster(m_services.info), m_streams({m_services, m_controls, context.streaming}, engine),
      m_statistics({m_services, m_controls, m_roster, m_streams}),
      m_own({m_services, m_controls, std::move(devices), m_roster}),
      m_others({m_services, m_controls, context.streaming, m_roster, m_streams}),
      m_view({m_services.platform.scheduler, m_services.time, m_frame, m_roster, m_services.info,
              [this](const QString& userId) {
                  const auto user = m_controls.participant(userId);
                  return user && !isOnTablet(*user);
              }})
{
    m_frame.allowMaximize = false; // the class says who is large
    m_roster.stack.nobody().showStopped(m_services.texts.text(u"DVVidNotAvailable"_s));
    m_roster.onUserRemoved = [this] { m_own.update(); };
    m_roster.onNumberOfVideos = [this] {
        raise<NumAllVideosChanged>();
        m_view.peopleChanged();
    };
    m_roster.strip.on<ShowVideo>(this, [this](const ShowVideo& chosen) {
        m_controls.log(3768, {chosen.userID, chosen.userName});
        m_roster.choose(chosen.userID);
    });
    m_roster.inset.onPlaced = [this](const QString& corner) { m_controls.log(3769, {corner}); };
    m_controls.on<session::RemoveOfflineUserInfo>(this, [this] { m_view.peopleChanged(); });
    m_view.onLarge = [this](const QString& userId) { createMaximizedViewNew(userId); };
    hearFrame();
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
        m_own.update();
    });
}

void LiveVideoContainer::createMaximizedViewNew(const QString& userId)
{
    m_roster.maximize(userId);
    raise<MinimizeAllFromReceivingLayer>(); // whatever lies over it
    m_services.info.setMaxViewValue(true);
}

std::optional<double> LiveVideoContainer::openedAt() const { return m_view.openedAt(); }

QUrl LiveVideoContainer::view() const { return QUrl(u"qrc:/Classroom/Live/VideoWindow.qml"_s); }

void LiveVideoContainer::classBegan()
{
    rtmp::Connection* const connection = m_services.info.FMSConnection;
    if (!connection || !connection->isConnected())
        return;
    m_others.joined();
    m_own.joined();
    m_view.join(*connection);
    const RecordList* const people = m_controls.participantColl.get(); // may be the one from before
    connect(people, &RecordList::rowsInserted, this, &LiveVideoContainer::somebodyCame, Qt::UniqueConnection);
    connect(people, &RecordList::dataChanged, this, &LiveVideoContainer::peopleChanged, Qt::UniqueConnection);
    m_sizes.emplace(Sizes{.shared = connection->sharedObject(u"videoSizeFSO"_s),
                          .tell = {m_services.platform.scheduler, [this] { tellSizes(); }}});
    m_sizes->shared->onSync = [this](const rtmp::Sync& sync) {
        for (const auto& change : sync.changes)
            m_sizes->newest = newerSlot(m_sizes->newest, change.slot, m_services.time);
        m_sizes->tell.ask();
    };
}

void LiveVideoContainer::somebodyCame() { m_view.peopleChanged(); }

void LiveVideoContainer::peopleChanged(const QModelIndex& first, const QModelIndex& last)
{
    for (int row = first.row(); row <= last.row(); ++row)
        m_others.called(m_controls.participantColl->at(row).record(u"userInfo"));
}

// The publisher sends a larger picture of whoever is large.
void LiveVideoContainer::tellSizes()
{
    const QString newest = std::exchange(m_sizes->newest, {});
    if (newest.isEmpty())
        return;
    m_services.info.setVideoSizeResult({{newest, m_sizes->shared->value(newest)}});
    m_services.info.setVideoSizeChangeList({newest});
    raise<VideoSizeFSOEvent>();
}

void LiveVideoContainer::connectionLost()
{
    m_others.connectionLost();
    m_view.connectionLost();
    m_sizes.reset();
}

void LiveVideoContainer::classLeft()
{
    m_controls.off(this);
    m_own.leave();
    m_others.leave();
    m_view.leave();
    m_sizes.reset();
}

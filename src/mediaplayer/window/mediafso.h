#pragma once

#include "base/events.h"
#include "mediaplayer/window/mediahistory.h"
#include "mediaplayer/window/pacedwrites.h"

namespace mediaplayer {

// The class, as its list of films sees it.
class MediaListHost
{
public:
    virtual ~MediaListHost() = default;
    virtual Scheduler& scheduler() const = 0;
    virtual std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) = 0; // none while offline
    virtual int userId() const = 0;
    virtual double classTime() const = 0; // ms, the same for everybody
    virtual bool hasHappened(double moment) const = 0;
    virtual bool hasOtherPresenter() const = 0; // whose film tells where it is
};

// The first look at a class in which films have been played.
struct MediaRefreshed
{
    static constexpr auto name = "mediaRefreshed";
    std::vector<MediaEntry> films;    // that are on the list, each by its newest entry
    std::optional<MediaEntry> latest; // the one that is on
    std::optional<double> openedAt;   // the player, or brought to the front
};
// The server didn't take what this user did, who may have lost the right to it a moment before. His player
// isn't beside the others' any more.
struct MediaRefused
{
    static constexpr auto name = "mediaRefused";
};
// Somebody has changed something, and this client has to follow.
struct ValueUpdated
{
    static constexpr auto name = "valueUpdated";
    MediaEntry change;
};

// The films of the class and what becomes of them: a list to which every client adds what its user does. The
// server keeps it all, for those who come later.
class MediaFso final : public EventTarget
{
public:
    explicit MediaFso(MediaListHost& host) : m_host(host) {}

    void createFso();
    void disconnectFso() { m_joined.reset(); }
    void updateFso(const QString& changeIn); // tells the others what objMediaInfo says by now

    bool isMPrunning() const { return m_joined && m_joined->info.action == u"launch"; }

    // This user's; none while offline.
    MediaInfo* objMediaInfo() { return m_joined ? &m_joined->info : nullptr; }

private:
    static constexpr double never = std::numeric_limits<double>::lowest();
    struct Written // and on its way
    {
        QString slot;
        MediaEntry entry;
        double overtakenBy = never; // time of the latest that others did meanwhile
    };
    struct Joined // all that ends with the connection
    {
        Joined(Scheduler& scheduler, std::unique_ptr<rtmp::SharedObject> list)
            : object(std::move(list)), writes(scheduler, *object)
        {}
        std::unique_ptr<rtmp::SharedObject> object;
        PacedWrites writes; // to it
        MediaInfo info;
        std::vector<Written> written;
        double lastTime = never;
        Timer current;
    };
    void readAll(const rtmp::Sync& sync);
    void readChanges(const rtmp::Sync& sync);
    void write(MediaEntry entry);
    double nextTime();
    void nameCurrent(const MediaEntry& latest);
    void accepted(const QString& slot, std::vector<MediaEntry>& changes);
    void overtake(const MediaEntry& entry);
    std::vector<MediaEntry> entries(const rtmp::Sync& sync) const;
    QString newSlot();

    MediaListHost& m_host;
    double m_lastSlot = 0; // none is used twice, also after a lost connection
    std::optional<Joined> m_joined;
    Lifetime m_life;
};

} // namespace mediaplayer

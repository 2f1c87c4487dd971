#pragma once

#include "base/events.h"
#include "base/onceaturn.h"
#include "classroom/windows.h"
#include "rtmp/sharedobject.h"
#include "session/services.h"

// What the class knows of the shared screen: who shows one, and how it can be seen. The sharing client writes
// a record for each step; the newest counts.
class ScreenShareFso : public EventTarget
{
public:
    explicit ScreenShareFso(const SessionServices& services) : m_services(services) {}

    void createFso();                  // opens the records on the main connection
    void reset() { m_joined.reset(); } // the connection is lost
    // Writes a record of this user's own, for a sharer who can't do it any more.
    void updateFso(const QString& status, const QString& subState = QStringLiteral("l"),
                   const QString& videoName = {});

    struct Info
    {
        QString uID, uName, room, archiveID, time;
        QString status;   // "On", "Off"
        QString subState; // "j": the stream can be played, "jl": soon, "l": not by this client
        QString publisherWdth, publisherHt;
        QString videoName;
    };
    // None before createFso(), and empty until there is a record.
    const Info* objInfo() const { return m_joined ? &m_joined->newest : nullptr; }
    // In the time of the class; none for a share that this user has seen begin.
    std::optional<double> begunAt() const { return m_joined ? m_joined->begunAt : std::nullopt; }
    QString latestKey, latestUrl, currentRoom; // stay when the connection is lost

    bool isSSRunning() const;
    bool isSSPublisher() const;

private:
    struct Joined // all that ends with the connection
    {
        std::unique_ptr<rtmp::SharedObject> shared; // "rec_AdobeSS"
        bool isKnown = false;
        Info newest;
        std::optional<double> begunAt;
        std::vector<Info> unfollowed;
        OnceATurn follow;
    };
    void hear(const rtmp::Sync& sync);
    void hearNewest(const rtmp::Sync& sync);
    void follow();
    std::optional<Info> readRecord(const QString& slot);

    SessionServices m_services;
    std::optional<Joined> m_joined;
};

#pragma once

#include "base/events.h"
#include "classroom/windows.h"
#include "rtmp/sharedobject.h"
#include "session/services.h"

// What the class knows of the shared screen: who shows one, and how it can be seen. The sharing client writes
// a record for each step; the newest counts.
class ScreenShareFso : public EventTarget
{
public:
    explicit ScreenShareFso(const SessionServices& services) : m_services(services) {}

    void createFso(); // opens the records on the main connection
    void reset();     // the connection is lost; the next one begins anew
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
    std::optional<Info> objInfo; // none before createFso(), and empty until there is a record
    QString latestKey, latestUrl, currentRoom;

    bool isSSRunning() const;
    bool isSSPublisher() const;

private:
    void read(const rtmp::Sync& sync);
    bool readOther(const QString& slot, const QString& text);
    void readNewest(const rtmp::Sync& sync);

    SessionServices m_services;
    std::unique_ptr<rtmp::SharedObject> m_records; // "rec_AdobeSS"
    bool firstTimeFso = true;
};

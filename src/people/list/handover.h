#pragma once

#include "base/scheduler.h"
#include "people/list/listhost.h"
#include "session/controlrecord.h"

#include <map>

namespace people {

// Gives a person the camera, the microphone or the pen, and takes them back. The entry of the person says
// "waiting" until the answer comes, and what it said before when none comes.
class Handover
{
public:
    // Longer than the other client waits for its user.
    static constexpr auto patience = 75s;

    Handover(ListHost& host, Scheduler& scheduler, QString desktopApp)
        : m_host(host), m_scheduler(scheduler), m_desktopApp(std::move(desktopApp))
    {}

    void transferControl(const Record& user, const QString& controlType);
    void takeBackControl(const Record& user, const QString& controlType);
    void expect(const Record& user);     // who has just come may have to start again what he had
    void left();                         // somebody has
    void forget() { m_waiting.clear(); } // the participants are new

    std::function<void()> onTooManyVideos; // nothing was given

private:
    bool mayStartVideo(const Record& user) const;
    int videosOfGroup() const;
    bool needsConsent(const Record& user, Medium medium) const;
    void complete(const Record& user, Medium medium, bool give) const;
    void wait(const Record& user, const Record& before);
    void putBack(const QString& userId);

    struct Waiting
    {
        Record user, before;
        Timer end;
        bool startsVideo = false;
        bool hasLeft = false;
    };
    ListHost& m_host;
    Scheduler& m_scheduler;
    const QString m_desktopApp;
    std::map<QString, Waiting> m_waiting; // by user id
};

} // namespace people

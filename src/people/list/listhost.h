#pragma once

#include "base/recordlist.h"

namespace people {

// What the list of attendees needs of the class: who this user is there, and the way controls are handed
// over.
class ListHost
{
public:
    virtual ~ListHost() = default;

    virtual std::shared_ptr<RecordList> participants() const = 0; // a new list after each join; none before
    virtual QString userId() const = 0;
    virtual QString groupId() const = 0; // "-1": none
    virtual bool isSessionOn() const = 0;
    virtual bool asksBeforeVideo() const = 0; // everybody, whatever client he has

    virtual int numAllowedVideos() const = 0;
    virtual int videosOf(const QString& group) const = 0; // that run

    // Marks the entry of a user; see ParticipantActions.
    virtual void updateParticipantControls(const QString& userId, const QString& action,
                                           const QString& controlType) = 0;
    // False: nothing was sent.
    virtual bool UserControlUFC(const Record& request) = 0;
    virtual bool requestVideoControlAccessFromAttendee(const Record& request) = 0;

    virtual void log(int /*code*/, const QStringList& /*fields*/) {}
};

} // namespace people

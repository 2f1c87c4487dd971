#pragma once

#include "base/recordlist.h"
#include "rtmp/sharedobject.h"

namespace people {

// What a poll's window needs of the class.
class PollHost
{
public:
    virtual ~PollHost() = default;

    virtual QString pollApi() const = 0; // the address of the service that keeps the polls
    virtual QString account() const = 0;
    virtual QString userCode() const = 0;

    virtual int userId() const = 0;
    virtual QString userName() const = 0;
    virtual bool isAttendee() const = 0;
    virtual std::shared_ptr<RecordList> participants() const = 0; // the others; none before the first join

    // One record for each who has answered: attempeterID, optionNum, userName.
    virtual RecordList& answers() = 0;
    virtual bool sendAnswer(int option, int pollId) = 0;          // false: offline, nothing was sent
    virtual std::unique_ptr<rtmp::SharedObject> pollRecord() = 0; // none while offline

    virtual void log(int code, const QString& extra = {}) = 0;
};

} // namespace people

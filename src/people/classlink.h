#pragma once

#include "base/recordlist.h"
#include "rtmp/sharedobject.h"

namespace people {

// What chat and raised hands need of the class that they belong to: the way to the others, who this user is,
// and who else is there.
class ClassLink
{
public:
    virtual ~ClassLink() = default;

    virtual bool call(const QString& method,
                      const ValueList& arguments) = 0; // false: offline, nothing was sent
    virtual std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) = 0; // none while offline

    virtual int userId() const = 0;
    virtual QString userName() const = 0;
    virtual bool isPresenter() const = 0;
    virtual std::shared_ptr<RecordList> participants() const = 0; // a new list after each join; none before

    // The newest private words of somebody that were read, also before this user left and came back.
    virtual QString lastRead(const QString& /*partner*/) const { return {}; }
    virtual void setLastRead(const QString& /*partner*/, const QString& /*message*/) {}

    virtual void log(int /*code*/, const QStringList& /*fields*/ = {}) {} // for the usage statistics
    virtual void countChat(qsizetype /*characters*/) {}                   // that were sent
};

} // namespace people

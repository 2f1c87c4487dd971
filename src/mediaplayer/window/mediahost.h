#pragma once

#include "net/http.h"
#include "rtmp/sharedobject.h"

namespace mediaplayer {

// What the shared player needs of the class that it belongs to.
class MediaHost
{
public:
    virtual ~MediaHost() = default;

    virtual Scheduler& scheduler() const = 0;
    virtual std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) = 0; // none while offline
    virtual int userId() const = 0;
    virtual double classTime() const = 0; // ms, the same for everybody
};

} // namespace mediaplayer

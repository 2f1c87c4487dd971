#pragma once

#include "base/events.h"
#include "session/controlsfields.h"
#include "session/servercalls.h"
#include "session/services.h"

// What the duties of the main control layer share. Each of them offers its server calls in its constructor,
// writes the fields that others read, and raises its events on the layer.
struct LayerContext : SessionServices
{
    EventTarget& layer;
    ControlsFields& fields;
    ServerCalls& calls;

    // The connections as the session state knows them; none while they are down.
    rtmp::Connection* main() const;
    rtmp::Connection* streaming() const;
    // A call on a connection that is down is dropped: nothing is queued.
    bool callMain(const QString& method, const ValueList& arguments = {}) const;
    void callStreaming(const QString& method, const ValueList& arguments = {}) const;

    bool isOwnId(const Value& userId) const;
    void log(int code, const QStringList& fields = {}) const; // a usage log line with the tag "udd"
    void trace(const QString& line) const;                    // on the hidden diagnostics panel
};

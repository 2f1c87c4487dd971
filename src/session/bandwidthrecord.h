#pragma once

#include "session/silencewatch.h"

class ClassObjects;

// Once a minute the class's log object gets how this user's connection does. The server's reports on the main
// connection set the pace.
class BandwidthRecord
{
public:
    BandwidthRecord(const LayerContext& context, const std::optional<ClassObjects>& objects);

private:
    void updateLatencyMeter(const Value& ping, const Value&, const Value&, const Value&, const Value&,
                            const Value&, const Value&, const QString& time);
    void write(rtmp::SharedObject& log, const QString& time) const;
    QString controlType() const;
    QString microphone() const;

    const LayerContext& m_context;
    const std::optional<ClassObjects>& m_objects;
    int m_latencyCount = 0;
    SilenceWatch m_silence{m_context, &LayerContext::main};
};

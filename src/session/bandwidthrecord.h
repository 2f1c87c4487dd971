#pragma once

#include "session/layercontext.h"

class OnlineRecord;

// Once a minute the class's log object gets how this user's connection does. The server's reports on the main
// connection set the pace.
class BandwidthRecord
{
public:
    BandwidthRecord(const LayerContext& context, const OnlineRecord& log);

private:
    void updateLatencyMeter(const Value& ping, const Value&, const Value&, const Value&, const Value&,
                            const Value&, const Value&, const QString& time);
    void write(const QString& time) const;
    QString controlType() const;
    QString microphone() const;

    const LayerContext& m_context;
    const OnlineRecord& m_log;
    int m_latencyCount = 0;
};

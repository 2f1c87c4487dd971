#pragma once

#include "base/events.h"
#include "live/ratemeter.h"
#include "session/services.h"

class ControlsLayer;
class ReceivedStreams;
struct PlayedStream;
class VideoRoster;

// Looks at every played stream once a second, and writes down once a minute what came of each.
class ReceivingStatistics
{
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        VideoRoster& roster;
        ReceivedStreams& streams;
    };
    explicit ReceivingStatistics(const Uses& uses);

private:
    struct Sample // of one user, since the last minute that told of him
    {
        double audioBytes = 0, videoBytes = 0, pictures = 0, maxBytes = 0;
        void add(const StreamRates& rates);
    };
    void twoSecondPingHandler();
    void oneMinPingHandler();
    void judge(const QString& streamName, const StreamRates& rates, const Record& sender);
    QString describe(const Record& sender, const PlayedStream& stream, const Sample& sample) const;

    Uses m_uses;
    std::map<QString, Sample> twoSecDataDic; // by user id
    int averageCounter = 0;                  // seconds since the last minute was written down
    Lifetime m_life;
};

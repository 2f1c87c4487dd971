#pragma once

#include "base/events.h"
#include "live/sentstreams.h"
#include "session/controlrecord.h"
#include "session/services.h"

class ControlsLayer;
class OwnDevices;
class PublishingQuality;

// Watches the own stream: tells the others each second at which rate it leaves, writes down each minute how
// it went, and saves when the line can't carry it.
class PublisherReports
{
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        OwnDevices& devices;
        PublishingQuality& quality;
        const SentStreams& streams;
        const ControlRecord& status;
    };
    explicit PublisherReports(const Uses& uses);

private:
    void second();
    void minute();
    void sendMetadata();
    void watchQuality();
    void watchDrops();
    bool isEnough(double kbps) const; // for the largest stream
    QString describeStream() const;

    Uses m_uses;
    GlobalInfo& m_info;
    RateMeter m_meter;
    std::optional<SentStreams::Current> m_stream; // as of this second
    StreamRates m_rates;

    int m_secondsAbove = 0;   // in a row, above what quality may cost
    double m_droppedTold = 0; // when the others were told last
    double m_droppedSeen = 0;

    // Two signs of a line that is too narrow. Both say how many bytes a second it carries, once that is
    // clear.
    struct Slow // the line takes something, and many pictures are dropped in each second
    {
        std::optional<double> add(double taken);
        int seconds = 0; // in a row
        double bytes = 0;
    };
    struct Stalling
    {
        std::optional<double> add(double taken, bool isPoor, bool standsStill);
        int seconds = 0; // since the first time
        double bytes = 0;
        bool stoodStill = false;
        int calm = 0; // seconds
    };
    Slow m_slow;
    Stalling m_stalling;
    double m_waitingBefore = 0; // bytes

    int m_seconds = 0; // of this minute
    double m_audioBytes = 0, m_videoBytes = 0, m_pictures = 0;
    double m_microphoneActivity = -1, m_cameraActivity = -1;
    Lifetime m_life;
};

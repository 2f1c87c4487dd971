#pragma once

#include "session/layercontext.h"

struct BwDistribution
{
    double bandwidthToApply = 0; // kbit/s for the video
    double audQuality = 0;
};

// The class decides at which bit rate this user sends: receivers ask for less, and it climbs back by itself.
class BitRateControl
{
public:
    explicit BitRateControl(const LayerContext& context) : m_context(context) {}

    bool isUserVideoPublisher() const;
    bool isUserAudioPublisher() const;
    bool isOneOnOneSession() const;
    bool publishAsLowAsPossible() const;
    double getMaxStreamBwLimit() const;
    BwDistribution getBwDistribution(double kbps, bool video, bool audio, bool lowering) const;
    void startUpgradeMode();
    void cancelDelays();

private:
    [[maybe_unused]] const LayerContext& m_context;
};

#pragma once

#include "session/layercontext.h"

class Bandwidth;

struct BwDistribution
{
    double bandwidthToApply = 0; // kbit/s for the video, or for the voice alone
    double audQuality = 0;
};

// The class decides at which bit rate this user sends: receivers ask for less, and it climbs back by itself.
class BitRateControl
{
public:
    BitRateControl(const LayerContext& context, Bandwidth& bandwidth);

    bool isUserVideoPublisher() const;
    bool isUserAudioPublisher() const;
    // The name is the system's own and says little: false only while this user is alone in the class, speaks
    // and sends no picture. In a class of forty it is true.
    bool isOneOnOneSession() const;
    bool publishAsLowAsPossible() const;
    double getMaxStreamBwLimit() const;
    BwDistribution getBwDistribution(double kbps, bool video, bool audio, bool lowering) const;
    void startUpgradeMode();
    void ownLineCarries(double kbps); // the own line drops pictures
    void cancelDelays();
    void leavePeers(); // all streams take the way over the servers

private:
    // What somebody asks for, and what this user sends at that moment.
    struct Request
    {
        int kbps;
        Record record; // pubId, recId, type ("11": audio, video), isUp
        bool isUpgrade;
        bool isOwn; // this client has sent it
        bool video, audio;
    };
    void controlPublisherBandwidth(int availableKbps, const Record& request);
    std::optional<double> decide(const Request& request);
    void apply(const Request& request, double kbps);
    void warn(const Request& request);
    void trace(const Request& request, const QString& controller) const;
    void climb(const Request& request);
    double ask(double current, bool isSlow, bool video, Record record);
    void tell(double kbps, const Record& record);
    Record ownRequest() const;

    bool sendsVideo() const;
    bool sendsAudio() const;

    const LayerContext& m_context;
    Bandwidth& m_bandwidth;
    int m_upgradeAudioCount = 0;
    std::optional<int> m_told; // kbit/s, until the server hands it back
    Timer m_upgrade;
    Timer m_trace;
};

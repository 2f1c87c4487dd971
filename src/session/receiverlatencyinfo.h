#pragma once

#include "session/layercontext.h"

class Bandwidth;

// The shared object "fsoUpBwInfo": at which rate each user could send. Also decides when latency is out of
// control.
class ReceiverLatencyInfo
{
public:
    ReceiverLatencyInfo(const LayerContext& context, const Bandwidth& bandwidth);
    void setUserUpBw(int userId, double upBw, double fps, const QString& isHD);

    // To be asked at every latency report. True when it got out of control just now.
    bool checkIfBwUseUpdateRequired(double ping, bool isQueued);
    bool canCheckBandwidth = false; // it is under control again, so the download has to be measured anew

private:
    const Bandwidth& m_bandwidth;
    std::unique_ptr<rtmp::SharedObject> m_object;
    bool m_latUnderControl = true;
    int m_lowReports = 0;
    int m_highReports = 0;
};

#pragma once

#include "session/onlinerecord.h"
#include "session/pollsharing.h"

class Bandwidth;
class ReceiverLatencyInfo;
class VCstatus;

// The shared objects that the control layer keeps on the main connection. A join makes them, and they end
// with its connection: afterwards they would stay silent for ever.
class ClassObjects
{
public:
    ClassObjects(const LayerContext& context, VCstatus& status, const Bandwidth& bandwidth); // begins the log
    ~ClassObjects();
    void open(const Record& ownUser, const Record& addresses); // the others
    void openLog();

    PollSharing pollSharing;
    OnlineRecord onlineRecord;
    std::unique_ptr<ReceiverLatencyInfo> rcvrLatInfo;

private:
    const LayerContext& m_context;
    VCstatus& m_status;
    const Bandwidth& m_bandwidth;
    bool m_isLogOpen = false;
    Timer m_logIsDue;
};

#pragma once

#include "session/onlinerecord.h"
#include "session/pollsharing.h"

class Bandwidth;
class ReceiverLatencyInfo;
class VCstatus;

// The shared objects that the control layer keeps on the main connection. Each join opens them again: those
// of a lost connection stay silent for ever.
class ClassObjects
{
public:
    ClassObjects(const LayerContext& context, VCstatus& status, const Bandwidth& bandwidth);
    ~ClassObjects();

    void openLog(); // early in the join, so that its lines are kept
    void open(const Record& ownUser, const Record& addresses);
    void close();

    PollSharing pollSharing;
    OnlineRecord onlineRecord;
    std::unique_ptr<ReceiverLatencyInfo> rcvrLatInfo;

private:
    const LayerContext& m_context;
    VCstatus& m_status;
    const Bandwidth& m_bandwidth;
};

#pragma once

#include "base/scheduler.h"
#include "rtmp/peer.h"

namespace practice {

// Measures one client's connection at the client's request and reports to it.
class LinkMeter
{
public:
    LinkMeter(Scheduler& scheduler, rtmp::Peer& peer) : m_scheduler(scheduler), m_peer(peer) {}

    // False when the call is none of its own.
    bool answer(const QString& method, const ValueList& arguments);

private:
    void checkDownload();
    void startReports(Scheduler::Duration interval);
    void report(Scheduler::Duration interval);

    Scheduler& m_scheduler;
    rtmp::Peer& m_peer;
    Scheduler::Duration m_ping{0};
    quint64 m_received = 0;
    quint64 m_sent = 0;
    Timer m_reports;
};

} // namespace practice

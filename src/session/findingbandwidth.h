#pragma once

#include "session/services.h"

#include "base/events.h"

class ControlsLayer;

struct UpBandwidthGot // raised on the measurement; nobody listens yet
{
    static constexpr auto name = "upBandwidthGot";
};

// Measures how fast this client can send to the streaming server: it sends texts of known sizes, larger ones
// as long as each arrives within a second, and then closes in on the limit. Begins when it is made.
class FindingBandwidth : public EventTarget
{
public:
    FindingBandwidth(const SessionServices& services, ControlsLayer& controls);

    void acknowledge();       // the server has all of the text
    void showMessage() const; // the download is known too
    // How much has gone out since this was asked last. It waits in the same queue as camera and voice.
    int takeSentBytes() { return std::exchange(m_sentBytes, 0); }

private:
    void climb(bool passed);
    void search(bool passed);
    void probe(int kbps);
    void finish(int kbps);
    void call(const QString& method, const ValueList& arguments = {}) const;

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    enum { Climbing, Searching, Done } m_state = Climbing;
    size_t m_step = 0;
    int m_low = 0, m_high = 0;          // kbit/s: arrives in time, doesn't
    int m_probe = 0, m_probeBefore = 0; // what is being tried
    Scheduler::Duration m_sentAt{0};
    int m_sentBytes = 0;
};

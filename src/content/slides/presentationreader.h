#pragma once

#include "base/growingpause.h"
#include "content/filerequest.h"
#include "content/slides/presentation.h"

// Reads what a presentation consists of. One that is still being converted is read again until it has all of
// its slides.
class PresentationReader
{
public:
    PresentationReader(Scheduler& scheduler, HttpClient& http, ContentHosts hosts, SlideAddresses addresses);

    void start();
    void stop();

    const Presentation& presentation() const { return m_presentation; }
    int slideCount() const { return m_expected; } // with those that are still to come
    QString addressOf(int index) const { return m_addresses.of(index, m_presentation, m_hosts); }
    const QString& address() const { return m_addresses.document; }

    std::function<void()> onRead;   // the first time, and when its number of slides was told anew
    std::function<void()> onGrown;  // there may be more slides than before
    std::function<void()> onFailed; // each time; unless the conversion did, it is tried again
    std::function<void(int count, const QString& id)> onConversion; // its status has come

private:
    void readStatus();
    void readWhole();
    void missed(bool mayComeLater);
    void readAgain();
    void waitForMore(Scheduler::Duration pause);

    Scheduler& m_scheduler;
    const ContentHosts m_hosts;
    SlideAddresses m_addresses;
    const QString m_status; // address of what tells how the conversion goes; empty when it is over
    Presentation m_presentation;
    int m_expected = 0;
    int m_failures = 0; // while waiting for more slides
    FileRequest m_request, m_more;
    GrowingPause m_pause, m_statusPause{250ms, 2500ms};
    Timer m_next;
};

#pragma once

#include "content/filerequest.h"

#include <QImage>

// A still picture from the web, read beside the event loop.
class PictureRequest
{
public:
    struct Picture
    {
        QImage image; // null: it can't be had
        QSize size;   // as its file says; the image may be smaller
    };
    using Done = std::function<void(const Picture&)>;

    PictureRequest(Scheduler& scheduler, HttpClient& http) : m_scheduler(scheduler), m_file(scheduler, http)
    {}

    // Takes the place of what was asked before.
    void get(const QString& address, const RetryRule& rule, Done done);
    void cancel();
    FileRequest& file() { return m_file; }

private:
    Scheduler& m_scheduler;
    FileRequest m_file;
    Timer m_reading;
};

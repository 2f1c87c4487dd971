#pragma once

#include "base/worker.h"
#include "content/filerequest.h"
#include "drawing/picturefile.h"

// A still picture from the web, read beside the event loop.
class PictureRequest
{
public:
    using Done = std::function<void(const drawing::PictureFile&)>; // without an image when it can't be had

    PictureRequest(Scheduler& scheduler, HttpClient& http, Worker& worker)
        : m_worker(worker), m_file(scheduler, http, 32 << 20)
    {}

    // Takes the place of what was asked before.
    void get(const QString& address, const RetryRule& rule, Done done);
    void cancel();
    FileRequest& file() { return m_file; }

private:
    Worker& m_worker;
    FileRequest m_file;
    std::shared_ptr<const void> m_reading; // none while nobody waits for what the worker reads
};

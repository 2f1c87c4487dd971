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
        : m_scheduler(scheduler), m_worker(worker), m_file(scheduler, http, 32 << 20)
    {}

    // Takes the place of what was asked before.
    void get(const QString& address, const RetryRule& rule, Done done);
    void goOnFor(Done done) { m_done = std::move(done); } // somebody else waits for it now
    void cancel();
    bool mayComeLater() const { return m_mayComeLater; } // when it could not be had
    FileRequest& file() { return m_file; }
    std::function<void(QSize)> onSize;    // tells it once, as soon as enough of the file has come
    std::function<void()> onSlow = [] {}; // it has been coming for a while

private:
    void read(const QByteArray& file);
    void follow(const QByteArray& begun);

    Scheduler& m_scheduler;
    Worker& m_worker;
    FileRequest m_file;
    Done m_done;
    Scheduler::Duration m_asked{0};
    qsizetype m_nextLook = 0; // for its size, once so much has come
    bool m_mayComeLater = false;
    std::shared_ptr<const void> m_reading; // none while nobody waits for what the worker reads
};

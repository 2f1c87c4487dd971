#pragma once

#include "entry/entryhost.h"
#include "shell/serviceutility.h"

// One question to the web service that somebody waits for: asking anew drops the one before, and it ends with
// its owner.
class RestRequest
{
public:
    using Fields = ServiceUtility::Fields;
    using Done = std::function<void(const XmlNode& reply)>; // no node when there was no answer

    explicit RestRequest(const EntryHost& host) : m_host(host) {}
    void post(const QString& method, const Fields& form, Done done);
    void cancel() { m_call.reset(); }
    bool active() const { return m_call != nullptr; }

private:
    const EntryHost& m_host;
    std::unique_ptr<ServiceUtility> m_call;
    Lifetime m_life;
};

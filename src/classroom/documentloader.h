#pragma once

#include "net/http.h"
#include "net/xml.h"

// Fetches a document of settings past every cache, again and again while the server gives none.
class DocumentLoader
{
public:
    static constexpr int tries = 6;

    DocumentLoader(Scheduler& scheduler, HttpClient& http, QString address);

    void load(); // one more request, when there is a try left

    std::function<void()> onRequest;
    std::function<void(const XmlNode&)> onLoaded;
    std::function<void()> onGivenUp; // there will be none

private:
    void hear(const HttpReply& reply);

    Scheduler& m_scheduler;
    HttpClient& m_http;
    const QString m_address;
    int m_requests = 0;
    HttpCall m_call;
    Timer m_again;
};

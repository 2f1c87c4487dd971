#pragma once

#include "practice/server/documents.h"
#include "practice/server/library.h"
#include "practice/server/restservice.h"

namespace practice {

// Everything that is reached over HTTP, by its path.
class Website
{
public:
    Website(const Scheduler& scheduler, School& school, PastClasses& past, const Addresses& addresses);
    WebReply answer(const WebRequest& request);

    Documents& documents() { return m_documents; }
    const Library& library() const { return m_library; }

    // The next request for this method of the web service, or for a path that begins so, gets this answer.
    void prepare(const QString& methodOrPath, const WebReply& reply)
    {
        m_prepared.emplace_back(methodOrPath, reply);
    }

    using Page = std::function<WebReply(const WebRequest&)>; // for every path that begins with `prefix`
    void add(const QString& prefix, Page page);

private:
    SocialNetwork m_network;
    RestService m_service;
    Documents m_documents;
    Library m_library;
    std::vector<std::pair<QString, Page>> m_pages;
    std::vector<std::pair<QString, WebReply>> m_prepared;
};

} // namespace practice

#include "classroom/documentloader.h"

using namespace Qt::StringLiterals;

DocumentLoader::DocumentLoader(Scheduler& scheduler, HttpClient& http, QString address)
    : m_scheduler(scheduler), m_http(http), m_address(std::move(address))
{}

void DocumentLoader::load()
{
    if (m_requests >= tries) {
        onGivenUp();
        return;
    }
    ++m_requests;
    HttpRequest request;
    request.url = QUrl(m_address + "?n="_L1 + QString::number(m_scheduler.now().count()));
    m_call = m_http.send(request, [this](const HttpReply& reply) { hear(reply); });
    if (onRequest)
        onRequest();
}

void DocumentLoader::hear(const HttpReply& reply)
{
    if (reply.ok()) {
        if (const auto document = XmlNode::read(reply.body))
            onLoaded(*document);
        else
            onGivenUp();
    } else if (reply.outcome == HttpReply::Refused) {
        onGivenUp(); // the address itself is no good
    } else {
        m_again = m_scheduler.after(500ms, [this] { load(); });
    }
}

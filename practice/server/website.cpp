#include "practice/server/website.h"

#include "practice/server/films.h"

#include <QUrlQuery>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

WebReply redirect(const QString& place, const WebRequest& request)
{
    QUrlQuery query;
    for (auto field = request.query.begin(); field != request.query.end(); ++field)
        query.addQueryItem(field.key(), QString::fromLatin1(QUrl::toPercentEncoding(field.value())));
    return {302, "text/plain", {}, place + u'?' + query.toString(QUrl::FullyEncoded)};
}

} // namespace

Website::Website(const Scheduler& scheduler, School& school, PastClasses& past, const Addresses& addresses)
    : m_network(school), m_service(school, m_network, past, addresses), m_documents(addresses, school.habits),
      m_library(scheduler, addresses)
{
    const auto service = [this](const WebRequest& request) {
        return request.isPost ? m_service.answer(request.query.value(u"method"_s), request.form)
                              : WebReply{405, "text/plain", "POST only"};
    };
    const QString newPlace = u"/moved/RestService.ashx"_s;
    add(newPlace, service);
    add(u"/RestService.ashx"_s, [=, &school, &addresses](const WebRequest& request) {
        return school.habits[Habit::webServiceMoved] ? redirect(addresses.web + newPlace, request)
                                                     : service(request);
    });
    add(u"/dialog/oauth"_s, [this](const WebRequest& request) { return m_network.dialog(request); });
    add(u"/me"_s, [this](const WebRequest& request) { return m_network.profile(request); });
    add(u"/content"_s, [this](const WebRequest& request) {
        return request.query[u"method"_s] == "mediacontent"_L1 ? Films::list() : m_library.list(request);
    });
    add(u"/library/"_s, [this](const WebRequest& request) { return m_library.get(request.path); });
    add(u"/recordings/"_s, [&past](const WebRequest& request) { return past.get(request.path); });
    // The presenter's client also reports each extension here. The media server has counted it already.
    add(u"/kestoext/timeupdation.aspx"_s, [](const WebRequest&) { return WebReply{.type = "text/plain"}; });
}

void Website::add(const QString& prefix, Page page) { m_pages.emplace_back(prefix, std::move(page)); }

WebReply Website::answer(const WebRequest& request)
{
    const auto prepared = std::find_if(m_prepared.begin(), m_prepared.end(), [&](const auto& each) {
        return each.first == request.query[u"method"_s] || request.path.startsWith(each.first);
    });
    if (prepared != m_prepared.end()) {
        const WebReply reply = std::move(prepared->second);
        m_prepared.erase(prepared);
        return reply;
    }
    if (request.path.endsWith("/crossdomain.xml"_L1)) // asked for beside every document
        return m_documents.get(request);
    for (const auto& [prefix, page] : m_pages) {
        if (request.path.startsWith(prefix))
            return page(request);
    }
    return request.isPost ? WebReply{405, "text/plain", "GET only"} : m_documents.get(request);
}

} // namespace practice

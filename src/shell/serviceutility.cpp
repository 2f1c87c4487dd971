/*
 * Sends calls to the web service as POST requests and reads the XML that comes back.
 * initiateHttpService keeps its call in m_call, fills resultStatus and resultData and then raises
 * ServiceResult, so one object serves one awaited call at a time. The functions in reply take the
 * envelope of such a result apart.
 */
#include "shell/serviceutility.h"

#include "shell/pathutilty.h"

#include <QUrlQuery>

using namespace Qt::StringLiterals;

namespace {

// Whoever asks twice gets the same answer, and nobody is written down, told or mailed a second time.
bool changesNothing(const QString& method)
{
    // Names are compared exactly, case included. A method belongs here only if repeating it has no
    // effect on the server.
    static const QStringList methods{u"authenticate"_s,   u"resolveurl"_s, u"classlist"_s,
                                     u"pastclasslist"_s,  u"flashvars"_s,  u"streamingip"_s,
                                     u"recordingbucket"_s};
    return methods.contains(method);
}

} // namespace

void ServiceUtility::initiateHttpService(const QString& httpMethod, const QString& method,
                                         const Fields& query, const Fields& form)
{
    // The earlier call is dropped even when the new one is not a POST and nothing is sent.
    m_call.cancel();
    if (httpMethod != "POST"_L1)
        return;
    m_call = m_http.send(request(method, query, form), [this](const HttpReply& answer) {
        const auto document = answer.ok() ? XmlNode::read(answer.body) : std::nullopt;
        // Both fields are set before the event, which carries no data itself. A failed transfer
        // and unreadable XML look the same to listeners: 0 and an empty node.
        resultStatus = document ? 1 : 0;
        resultData = document.value_or(XmlNode());
        raise<ServiceResult>();
    });
}

void ServiceUtility::initiateDetached(const QString& method, const Fields& form)
{
    // Leaves m_call alone, so a call that is awaited goes on, and no ServiceResult follows.
    m_http.sendDetached(request(method, {}, form));
}

HttpRequest ServiceUtility::request(const QString& method, const Fields& query, const Fields& form) const
{
    HttpRequest request{HttpRequest::Post, QUrl(m_paths.strIPadRestAPIUrl()), form};
    request.changesNothing = changesNothing(method);
    // Without a method the address goes out as configured, with no query and no time stamp.
    if (method.trimmed().isEmpty())
        return request;
    // QUrlQuery leaves "+" alone, which servers read as a blank.
    const auto encoded = [](const QString& text) {
        // "a+b" becomes "a%2Bb" and "50%" becomes "50%25".
        return QString::fromLatin1(QUrl::toPercentEncoding(text));
    };
    QUrlQuery whole;
    whole.addQueryItem(u"method"_s, encoded(method));
    for (const auto& [key, value] : query)
        whole.addQueryItem(encoded(key), encoded(value));
    whole.addQueryItem(u"r"_s, QString::number(m_clock.now().count())); // no cache knows this address
    // Replaces any query that the configured address already had.
    request.url.setQuery(whole);
    return request;
}

namespace reply {

Status status(const XmlNode& root)
{
    // "OK" and "ok" are the same; a reply without a known st is Neither, which callers must tell
    // from Fail.
    const QString status = root.attribute("st").toLower();
    return status == "ok"_L1 ? Status::Ok : status == "fail"_L1 ? Status::Fail : Status::Neither;
}

XmlNode method(const XmlNode& root, const char* name)
{
    const XmlNode element = root.child(name);
    return element.attribute("st").toLower() == "true"_L1 ? element : XmlNode();
}

QString errorCode(const XmlNode& root) { return root.child("err").attribute("msg"); }

} // namespace reply

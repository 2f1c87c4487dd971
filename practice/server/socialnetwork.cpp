#include "practice/server/socialnetwork.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace practice {

const Account& SocialNetwork::member()
{
    if (!m_member)
        m_member = &m_school.addAccount(u"Sam"_s, u"Rivers"_s);
    return *m_member;
}

const Account* SocialNetwork::owner(const QString& accessToken) const
{
    return m_tokens.contains(accessToken) ? m_member : nullptr;
}

WebReply SocialNetwork::dialog(const WebRequest& request)
{
    // The answer goes to an app and never to a web page.
    static const QRegularExpression app(u"^fb[0-9]+://authorize$"_s);
    const QString back = request.query[u"redirect_uri"_s];
    if (!app.match(back).hasMatch())
        return {400, "text/plain", "No app to return to"};
    m_tokens.append(secretText()); // clients refuse one that they have seen before
    return {.type = "text/html; charset=utf-8",
            .body = uR"(<!doctype html>
<title>Practice network</title>
<meta name="viewport" content="width=device-width">
<body style="font: 20px sans-serif; margin: 3em; line-height: 3">
<h1>Sign in to Classroom</h1>
<a id="agree" href="%1#access_token=%2&amp;expires_in=3600&amp;state=%4">Continue as %3</a><br>
<a id="refuse" href="%1#error=access_denied&amp;state=%4">Cancel</a>
)"_s.arg(back, m_tokens.last(), member().name().toHtmlEscaped(),
         QString::fromLatin1(QUrl::toPercentEncoding(request.query[u"state"_s])))
                        .toUtf8()};
}

WebReply SocialNetwork::profile(const WebRequest& request) const
{
    const Account* const account = owner(request.token);
    const QJsonObject profile = account ? QJsonObject{{u"id"_s, account->id},
                                                      {u"first_name"_s, account->firstName},
                                                      {u"last_name"_s, account->lastName},
                                                      {u"name"_s, account->name()},
                                                      {u"email"_s, account->login},
                                                      {u"verified"_s, true}}
                                        : QJsonObject{{u"error"_s, u"invalid_token"_s}};
    return {account ? 200 : 401, "application/json", QJsonDocument(profile).toJson(QJsonDocument::Compact)};
}

} // namespace practice

#include "entry/appoptionsproxy.h"

#include "device/sealing.h"
#include "entry/loginproxy.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QLocale>
#include <QUrlQuery>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostTries = 3;
constexpr auto pageLife = 15min; // for an answer to a start of the program before this one

// The answer to an implicit grant stands behind "#", errors often behind "?".
QHash<QString, QString> parametersOf(const QString& address)
{
    const QUrl url(address);
    QHash<QString, QString> found;
    for (const auto& part : {url.query(QUrl::FullyEncoded), url.fragment(QUrl::FullyEncoded)}) {
        for (const auto& [name, value] : QUrlQuery(part).queryItems(QUrl::FullyDecoded))
            found.insert(name, value);
    }
    return found;
}

QString dateText(const QDateTime& date)
{
    const QDateTime local = date.toLocalTime();
    const int minutes = local.offsetFromUtc() / 60;
    const QString offset = u"%1%2%3"_s.arg(minutes < 0 ? u'-' : u'+')
                               .arg(std::abs(minutes) / 60, 2, 10, QChar(u'0'))
                               .arg(std::abs(minutes) % 60, 2, 10, QChar(u'0'));
    const QLocale english(QLocale::C);
    return english.toString(local, u"ddd MMM d hh:mm:ss "_s) + u"GMT"_s + offset +
           english.toString(local, u" yyyy"_s);
}

} // namespace

AppOptionsProxy::AppOptionsProxy(const EntryHost& host)
    : m_host(host), m_tokens(host.platform.stores.secret(u"diskCacheFB"_s)),
      m_returns(host.platform.stores.secret(u"oldData"_s)), m_request(host)
{
    QObject::connect(&host.platform.system, &System::linkReceived, &m_life,
                     [this](const QString& link) { hearReturn(link); });
}

QString AppOptionsProxy::returnAddress() const { return u"fb"_s + m_host.paths.strFBId() + u"://"_s; }

void AppOptionsProxy::fail(const QString& message) const
{
    m_host.facade().sendNotification(NotificationNames::FBLOGIN_FAIL_ALERT, message);
}

QString AppOptionsProxy::problem() const
{
    return m_host.textOf(u"socialProblem"_s) + u'\n' + m_host.textOf(u"socialUseEmail"_s);
}

void AppOptionsProxy::giveUp() const { m_host.facade().sendNotification(NotificationNames::FB_ERROR_LOGIN); }

void AppOptionsProxy::initiateFBLoginService()
{
    m_waits = true;
    m_tries = 1;
    m_profile.cancel();
    m_request.cancel();
    m_tryAgain.cancel();
    const QString token = m_tokens.value(u"accessToken"_s).toText();
    const auto expires =
        QDateTime::fromMSecsSinceEpoch(qint64(m_tokens.value(u"expireDate"_s).toNumber())).toUTC();
    if (!token.isEmpty() && expires > m_host.platform.scheduler.wallClock())
        queryProfile(token, expires);
    else
        openDialog({u"email"_s, u"user_about_me"_s});
}

// Tablets end a program that lies behind the browser: then the answer starts it again.
bool AppOptionsProxy::expectsReturn() const
{
    const auto asked =
        QDateTime::fromMSecsSinceEpoch(qint64(m_tokens.value(u"askedAt"_s).toNumber())).toUTC();
    return m_waits ||
           asked.msecsTo(m_host.platform.scheduler.wallClock()) < Scheduler::Duration(pageLife).count();
}

// Any page can open an address of ours, and its token would sign this user in as whoever wrote the page. Only
// the answer to what was asked here knows the word that went with the question.
bool AppOptionsProxy::isForeign(const QString& address) const
{
    const auto answer = parametersOf(address);
    const QString word = m_tokens.value(u"state"_s).toText();
    return !answer.value(u"access_token"_s).isEmpty() && (word.isEmpty() || answer.value(u"state"_s) != word);
}

void AppOptionsProxy::openDialog(const QStringList& permissions)
{
    const QString word = QString::fromLatin1(sealing::randomBytes(16).toHex());
    m_tokens.set(u"askedAt"_s, double(m_host.platform.scheduler.wallClock().toMSecsSinceEpoch()));
    m_tokens.set(u"state"_s, word);
    const QString network = m_host.paths.strSocialDialogUrl();
    QUrlQuery query;
    query.addQueryItem(u"client_id"_s, m_host.paths.strFBId());
    query.addQueryItem(u"type"_s, u"user_agent"_s);
    query.addQueryItem(u"redirect_uri"_s, returnAddress() + u"authorize"_s);
    query.addQueryItem(u"display"_s, u"touch"_s);
    query.addQueryItem(u"sdk"_s, u"android"_s);
    query.addQueryItem(u"state"_s, word);
    if (!permissions.isEmpty())
        query.addQueryItem(u"scope"_s, permissions.join(u','));
    QUrl dialog(network + u"/dialog/oauth"_s);
    dialog.setQuery(query);
    if (!network.isEmpty() && m_host.platform.system.openInBrowser(dialog.toString(QUrl::FullyEncoded)))
        return;
    m_waits = false;
    fail(problem());
}

bool AppOptionsProxy::isFresh(const QString& address) const
{
    const QString token = parametersOf(address).value(u"access_token"_s);
    if (token.isEmpty())
        return true;
    const ValueList seen = m_returns.value(u"value"_s).toList();
    return std::none_of(seen.begin(), seen.end(), [&](const Value& old) {
        return parametersOf(old.toText()).value(u"access_token"_s) == token;
    });
}

void AppOptionsProxy::acceptReturn(const QString& address)
{
    ValueList seen = m_returns.value(u"value"_s).toList();
    seen.push_back(address);
    m_returns.clear();
    m_returns.set(u"value"_s, seen);
    m_returns.set(u"lastToken"_s, address);
}

void AppOptionsProxy::hearReturn(const QString& address)
{
    if (!expectsReturn() || address.isEmpty() || isForeign(address) ||
        m_returns.value(u"lastToken"_s) == Value(address))
        return;
    m_waits = false;
    m_tokens.set(u"askedAt"_s, 0);
    m_tokens.remove(u"state"_s);
    if (!isFresh(address))
        return giveUp();
    acceptReturn(address);
    if (!address.contains(returnAddress()))
        return giveUp();

    const auto answer = parametersOf(address);
    const QString token = answer.value(u"access_token"_s);
    const int seconds = answer.value(u"expires_in"_s).toInt();
    if (token.isEmpty())
        return hearRefusal(answer);
    if (seconds <= 0)
        return giveUp();
    const auto expires = m_host.platform.scheduler.wallClock().addSecs(seconds);
    m_tokens.clear();
    m_tokens.set(u"accessToken"_s, token);
    m_tokens.set(u"expireDate"_s, double(expires.toMSecsSinceEpoch()));
    queryProfile(token, expires);
}

void AppOptionsProxy::hearRefusal(const QHash<QString, QString>& answer)
{
    if (answer.value(u"error"_s) != u"service_disabled_use_browser")
        return giveUp();
    m_waits = true;
    openDialog({u"read_stream"_s});
}

void AppOptionsProxy::queryProfile(const QString& token, const QDateTime& expires)
{
    // Not in the address, which ends up in logs.
    const HttpRequest request{.url = QUrl(m_host.paths.strSocialProfileUrl() + u"/me"_s),
                              .token = token.toLatin1()};
    m_profile = m_host.platform.http.send(
        request, [this, token, expires](const HttpReply& reply) { hearProfile(reply, token, expires); });
}

void AppOptionsProxy::hearProfile(const HttpReply& reply, const QString& token, const QDateTime& expires)
{
    static const QStringList listed{
        u"accessToken"_s, u"expireDate"_s,  u"id"_s,        u"locale"_s, u"timezone"_s, u"updated_time"_s,
        u"first_name"_s,  u"middle_name"_s, u"last_name"_s, u"name"_s,   u"link"_s,     u"username"_s,
        u"verified"_s,    u"gender"_s,      u"email"_s,     u"image"_s,  u"country"_s,  u"birthday"_s};
    const auto document = QJsonDocument::fromJson(reply.body);
    if (!reply.ok() || !document.isObject()) {
        if (reply.status >= 400 && reply.status < 500)
            m_tokens.clear(); // revoked: the next try has to ask the user again
        const QString error = document.object().value(u"error"_s).toString();
        return fail(error == u"user_denied" || error == u"user-canceled" ? m_host.textOf(u"socialCancelled"_s)
                                                                         : problem());
    }
    QJsonObject profile = document.object();
    profile.insert(u"accessToken"_s, token);
    profile.insert(u"expireDate"_s, dateText(expires));
    m_email = profile.value(u"email"_s).toString();
    QString text;
    for (auto field = profile.begin(); field != profile.end(); ++field) {
        if (!listed.contains(field.key()))
            continue;
        const auto value = field.value();
        text += field.key() + u',' +
                (value.isNull() ? u"null"_s
                                : Value(value.isString() ? Value(value.toString())
                                        : value.isBool() ? Value(value.toBool())
                                                         : Value(value.toDouble()))
                                      .toText()) +
                u'|';
    }
    m_tokens.set(u"id"_s, profile.value(u"id"_s).toVariant().toString());
    submit(text);
}

void AppOptionsProxy::submit(const QString& profile)
{
    m_request.post(u"fblogin"_s, {{u"fi"_s, profile}},
                   [this, profile](const XmlNode& root) { hearUser(root, profile); });
}

void AppOptionsProxy::hearUser(const XmlNode& root, const QString& profile)
{
    if (reply::status(root) == reply::Status::Ok) {
        const XmlNode found = reply::method(root, "fblogin");
        if (!found)
            return fail(problem());
        const Record user{{u"un"_s, std::exchange(m_email, {})},
                          {u"ud"_s, found.child("ud").text()},
                          {u"sn"_s, screenNameOf(found)},
                          {u"ot"_s, found.child("ot").text()}};
        return m_host.facade().sendNotification(NotificationNames::APPVIEW_TO_SESSION, user);
    }
    if (m_tries >= mostTries)
        return fail(problem());
    ++m_tries;
    m_tryAgain =
        m_host.platform.scheduler.after(root ? 2000ms : 2500ms, [this, profile] { submit(profile); });
}

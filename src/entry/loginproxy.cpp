#include "entry/loginproxy.h"

#include "entry/guest.h"
#include "entry/sessionlistproxy.h"

using namespace Qt::StringLiterals;

QString screenNameOf(const XmlNode& reply)
{
    return reply.child("fn").text() + u' ' + reply.child("ln").text();
}

void signedIn(const EntryHost& host, const Record& user)
{
    auto& state = host.state();
    state.signedIn(user.value(u"ud").toInt());
    state.setLgnName(user.text(u"sn"));
    host.addresses.SetUserId(user.text(u"ud"));
    host.proxy<SessionListProxy>().takeUser(user);
}

void signedOut(const EntryHost& host, const Record& user)
{
    Stores& stores = host.platform.stores;
    RememberedLogin(stores).signOut();
    stores.secret(u"diskCacheFB"_s).clear();
    if (user.text(u"ud") == guest::id)
        guest::forgetName(stores); // the next guest has a name of his own
    // The next person on this tablet must not enter a class under this name.
    auto& state = host.state();
    state.signedOut();
    state.setLgnName({});
    host.addresses.SetUserId(u"0"_s);
    host.proxy<SessionListProxy>().forgetUser();
}

LoginProxy::LoginProxy(const EntryHost& host)
    : m_host(host), m_remembered(host.platform.stores), m_request(host)
{}

void LoginProxy::initiateLoginService(const LoginVO& vo)
{
    loginVo = vo;
    m_request.post(u"authenticate"_s, {{u"un"_s, vo.username}, {u"pd"_s, vo.password}},
                   [this](const XmlNode& root) { hear(root); });
}

void LoginProxy::hear(const XmlNode& root)
{
    loginVo.password.clear();
    const XmlNode found = reply::method(root, "authenticate");
    if (reply::status(root) != reply::Status::Ok || !found) {
        m_host.facade().sendNotification(NotificationNames::LOGIN_UNSUCCESS,
                                         root ? u"Please check your username and password."_s
                                              : u"There seems to be some problem. Please try again."_s);
        return;
    }
    loginVo.userId = found.child("ud").text();
    loginVo.screenName = screenNameOf(found);
    loginVo.orgTeacher = found.child("ot").text();
    const Record user{{u"ud"_s, loginVo.userId},
                      {u"un"_s, loginVo.username},
                      {u"sn"_s, loginVo.screenName},
                      {u"ot"_s, loginVo.orgTeacher}};
    signedIn(m_host, user);
    if (loginVo.isRememberClicked)
        m_remembered.remember(loginVo.username.trimmed(), user);
    else
        m_remembered.forget();
    // The user may have gone on to a screen that needs its own messages.
    if (m_host.alert.CurrView == u"lv")
        m_host.alert.CurrView.clear();
    m_host.facade().sendNotification(NotificationNames::LOGIN_TO_SESSION_BY_SIGNIN, user);
}

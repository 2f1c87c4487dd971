#pragma once

#include "entry/rememberedlogin.h"
#include "entry/restrequest.h"

struct LoginVO
{
    QString username;
    QString password;
    QString userId;
    QString orgTeacher;
    QString screenName;
    bool isRememberClicked = false;
};

// Turns a user name and a password into a signed-in user.
class LoginProxy : public Proxy
{
public:
    static constexpr auto NAME = "LoginProxy";
    explicit LoginProxy(const EntryHost& host);

    void initiateLoginService(const LoginVO& vo);
    LoginVO loginVo;

private:
    void hear(const XmlNode& root);

    const EntryHost& m_host;
    RememberedLogin m_remembered;
    RestRequest m_request;
};

// Whoever signed in, by whichever way: the session state and the class list know the user from here on.
void signedIn(const EntryHost& host, const Record& user);
// Whoever signed out: this device keeps only what helps him to sign in again.
void signedOut(const EntryHost& host, const Record& user);
// "Ann Lee" from the reply's first and last name.
QString screenNameOf(const XmlNode& reply);

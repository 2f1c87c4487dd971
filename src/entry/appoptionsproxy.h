#pragma once

#include "entry/restrequest.h"

// Sign-in with an account of a social network: its login page in the browser gives a token, the token the
// user's profile, and the web service knows the profile's owner.
class AppOptionsProxy : public Proxy
{
public:
    static constexpr auto NAME = "AppOptionsProxy";
    explicit AppOptionsProxy(const EntryHost& host);

    void initiateFBLoginService();
    bool waitsForBrowser() const { return m_waits; }

private:
    void openDialog(const QStringList& permissions);
    bool expectsReturn() const;
    bool isForeign(const QString& address) const;
    void hearReturn(const QString& address);
    bool isFresh(const QString& address) const;
    void acceptReturn(const QString& address);
    void hearRefusal(const QHash<QString, QString>& answer);
    void queryProfile(const QString& token, const QDateTime& expires);
    void hearProfile(const HttpReply& reply, const QString& token, const QDateTime& expires);
    void submit(const QString& profile);
    void hearUser(const XmlNode& root, const QString& profile);
    void fail(const QString& message) const; // an alert tells why
    QString problem() const;
    void giveUp() const; // the user knows already
    QString returnAddress() const;

    const EntryHost& m_host;
    LocalStore& m_tokens;  // "diskCacheFB"
    LocalStore& m_returns; // "oldData"
    bool m_waits = false;  // for the browser to come back
    QString m_email;
    int m_tries = 1;
    HttpCall m_profile;
    RestRequest m_request;
    Timer m_tryAgain;
    QObject m_life;
};

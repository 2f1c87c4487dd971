#pragma once

#include "shell/serviceutility.h"

class Stores;

// Finds the streaming server for the class that is being entered. Lives as long as the program; the addresses
// stay until a later lookup gives others.
class GetPublicIP
{
public:
    GetPublicIP(HttpClient& http, const PathUtilty& paths, Scheduler& scheduler, Stores& stores);

    void SetPubIP(const QString& address); // of this device, as the outside sees it
    const QString& GetPubIP() const { return m_publicAddress; }

    // Who enters which class. The lookup sends the values of its moment.
    void SetUserId(const QString& id) { m_userId = id; }
    void SetSessionCode(const QString& code) { m_sessionCode = code; }
    void SetUserType(const QString& type) { m_userType = type; } // "1" presenter, "0" attendee
    void SetUserCode(const QString& code) { m_userCode = code; }
    void SetAccount(const QString& account) { m_account = account; }

    void getStreamingIP();
    const QString& GetStrmIP() const { return m_streamingAddress; } // empty before the first success
    const QString& GetDomainIP() const { return m_domainAddress; }

private:
    void read();
    void retry();

    HttpClient& m_http;
    const PathUtilty& m_paths;
    Scheduler& m_scheduler;
    Stores& m_stores;
    QString m_publicAddress;
    QString m_userId = QStringLiteral("0");
    QString m_sessionCode;
    QString m_userType = QStringLiteral("0");
    QString m_userCode;
    QString m_account;
    QString m_streamingAddress;
    QString m_domainAddress;
    int m_retries = 0; // in the life of the program
    std::unique_ptr<ServiceUtility> m_lookup;
    Timer m_pause;
    Lifetime m_life;
};

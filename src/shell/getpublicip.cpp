/*
 * Asks a web service for the streaming server's addresses, sending the public address and the ids
 * that the setters have stored. getStreamingIP() sends the request, read() takes the answer and
 * retry() repeats it after a pause. The setters must come first, but a retry reads the fields
 * anew.
 */
#include "shell/getpublicip.h"

#include "device/stores.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int maxRetries = 3;

}

GetPublicIP::GetPublicIP(HttpClient& http, const PathUtilty& paths, Scheduler& scheduler, Stores& stores)
    : m_http(http), m_paths(paths), m_scheduler(scheduler), m_stores(stores)
{}

void GetPublicIP::SetPubIP(const QString& address)
{
    m_publicAddress = address;
    LocalStore& store = m_stores.open(u"soPubIP_sip"_s);
    if (store.value(u"pip"_s) == Value(address))
        return;
    store.clear();
    store.set(u"pip"_s, address);
}

void GetPublicIP::getStreamingIP()
{
    m_pause.cancel();
    m_lookup = std::make_unique<ServiceUtility>(m_http, m_paths, m_scheduler);
    m_lookup->on<ServiceResult>(m_life, [this] { read(); });
    m_lookup->initiateHttpService(u"POST"_s, u"streamingip"_s, {},
                                  {{u"uip"_s, m_publicAddress},
                                   {u"ud"_s, m_userId},
                                   {u"sc"_s, m_sessionCode},
                                   {u"ut"_s, m_userType},
                                   {u"uc"_s, m_userCode},
                                   {u"a"_s, m_account}});
}

// An answer that is neither a failure nor Ok with a "streamingip" part changes nothing and is not
// tried again.
void GetPublicIP::read()
{
    const XmlNode root = m_lookup->resultData;
    const auto status = reply::status(root);
    if (m_lookup->resultStatus == 0 || status == reply::Status::Fail) {
        retry();
    } else if (const XmlNode found = reply::method(root, "streamingip");
               found && status == reply::Status::Ok) {
        m_streamingAddress = found.child("sip").text().trimmed();
        m_domainAddress = found.child("sip").attribute("dip").trimmed();
    }
}

void GetPublicIP::retry()
{
    if (m_retries == maxRetries)
        return;
    ++m_retries;
    // The pause also lets read() return before getStreamingIP() replaces the m_lookup whose event
    // is still running.
    m_pause = m_scheduler.after(1s, [this] { getStreamingIP(); });
}

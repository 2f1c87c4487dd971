#pragma once

#include "net/http.h"
#include "net/unpacker.h"

#include <QHostAddress>
#include <QSocketNotifier>
#include <QTimer>
#include <curl/curl.h>

// Connections to hosts, each kept for the next request to its host. libcurl works on them when the event loop
// says that something has come or can go.
class Connections
{
public:
    Connections();
    Connections(const Connections&) = delete;
    Connections& operator=(const Connections&) = delete;
    ~Connections() { curl_multi_cleanup(m_curl); }

private:
    friend class Transfer;
    struct Retire
    {
        void operator()(QSocketNotifier* notifier) const;
    };
    using Notifier = std::unique_ptr<QSocketNotifier, Retire>;

    static int watch(CURL*, curl_socket_t socket, int events, void* connections, void*);
    static int wakeLater(CURLM*, long delay, void* connections);
    void work(curl_socket_t socket, int events);

    CURLM* const m_curl = curl_multi_init();
    std::map<curl_socket_t, std::vector<Notifier>> m_watched;
    QTimer m_wake; // libcurl reads its own clock
    // How the proxy wants the password. Where that is known, it needn't refuse each request first. Only the
    // first answer is surely its own: once it lets requests through, any host can answer as if it were the
    // proxy, to have the password told readably or to shut everybody out. If it wants another way some day,
    // new connections hear of it.
    // Negotiate wants a ticket, and where it is offered libcurl tries nothing else. So whoever has a password
    // logs in with that, unless the proxy takes nothing but tickets.
    long proxyLogin(const QUrl& proxy) const
    {
        const long leftOut = proxy.password().isEmpty() ? 0 : long(CURLAUTH_NEGOTIATE);
        return m_proxyLogin.value_or(long(CURLAUTH_ANYSAFE) & ~leftOut);
    }
    std::optional<long> m_proxyLogin;
};

// One request to one host, and what comes back.
class Transfer final : public QObject
{
public:
    using Connected = std::shared_ptr<Connections>;
    // Leads to one of these addresses, or without any to wherever the host's name or a proxy does. Tells from
    // the event loop that there is news, and may be destroyed then. The request lives as long.
    Transfer(Connected connections, const HttpRequest& request, const QList<QHostAddress>& addresses,
             std::function<void()> onNews);
    ~Transfer() override;

    const Connected& connections() const { return m_connections; }
    bool hasAnswered() const { return m_headSize > 0; }    // with a first byte
    QByteArray takePart();                                 // of the body; empty when nothing is there now
    bool hasEnded() const { return m_result.has_value(); } // when nothing was there
    int status() const { return int(info<long>(CURLINFO_RESPONSE_CODE)); }
    qint64 size() const;      // of the whole body, or -1
    qint64 comeSoFar() const; // of the body, as it was sent
    QByteArray contentType() const { return info<const char*>(CURLINFO_CONTENT_TYPE); }
    QUrl target() const;     // where the host sends whoever asks
    QString problem() const; // none when the answer is whole
    // The proxy has refused it, and said how it wants the password.
    bool canLogInNow() const
    {
        return isRefusedByProxy() && m_proxyLogin != m_connections->proxyLogin(m_proxy);
    }

private:
    friend class Connections;
    struct FreeList
    {
        void operator()(curl_slist* list) const { curl_slist_free_all(list); }
    };
    using List = std::unique_ptr<curl_slist, FreeList>;

    static size_t hearHead(const char* bytes, size_t, size_t size, void* transfer);
    static size_t hearBody(const char* bytes, size_t, size_t size, void* transfer);
    static int hearProgress(void* transfer, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent);
    template <class T>
    T info(CURLINFO what) const
    {
        T value{};
        curl_easy_getinfo(m_curl, what, &value);
        return value;
    }
    bool isRefusedByProxy() const;
    bool isPacked() const;
    QByteArray unpack();
    QByteArray takeCome();
    void holdTo(const QList<QHostAddress>& addresses);
    void end(CURLcode result);
    void tell();

    const Connected m_connections;
    const HttpRequest& m_request;
    const std::function<void()> m_onNews;
    const QUrl m_proxy; // none: it goes without
    const long m_proxyLogin;
    CURL* const m_curl = curl_easy_init();
    std::array<char, CURL_ERROR_SIZE> m_error{};
    QByteArray m_question;
    List m_headers, m_addresses;
    qsizetype m_headSize = 0;
    curl_off_t m_sent = 0;
    QByteArray m_come;                    // and not taken yet
    QByteArray m_taken;                   // whose memory the next part gets
    std::unique_ptr<Unpacker> m_unpacker; // of a compressed answer
    bool m_hasBody = false, m_isPaused = false, m_isTelling = false;
    std::optional<CURLcode> m_result;
};

#pragma once

#include "net/homenetwork.h"
#include "net/http.h"

#include <QNetworkAccessManager>
#include <QSet>

// HTTP over the network. With a home network nothing is asked that it bars. Whom it can't reach, and why,
// stands in the log.
class NetworkHttpClient final : public HttpClient
{
public:
    explicit NetworkHttpClient(Scheduler& scheduler, const HomeNetwork* home = nullptr);
    ~NetworkHttpClient() override;

    HttpCall send(const HttpRequest& request, Done done) override;
    void sendDetached(const HttpRequest& request, Done done) override;

private:
    struct Exchange;
    std::shared_ptr<Exchange> start(const HttpRequest& request, Done done);
    void findWay(Exchange* exchange, const HttpRequest& request);
    QNetworkReply* ask(const HttpRequest& request);
    void redirect(Exchange* exchange, const QUrl& target);
    void listen(Exchange* exchange, const HttpRequest& request);
    void finishSoon(Exchange* exchange, HttpReply::Outcome outcome, const QString& reason);
    void finish(Exchange* exchange, HttpReply reply, const QString& reason); // none for a good answer
    void log(const QUrl& url, const QString& reason);

    Scheduler& m_scheduler;
    const HomeNetwork* const m_home;
    QNetworkAccessManager m_network;
    QSet<QString> m_logged;
    std::vector<std::shared_ptr<Exchange>> m_running;
};

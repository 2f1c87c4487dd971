#pragma once

#include "net/homenetwork.h"
#include "net/http.h"

#include <QNetworkAccessManager>

// HTTP over the network. With a home network nothing is asked that it bars.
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
    void finishSoon(Exchange* exchange, HttpReply::Outcome outcome);
    void finish(Exchange* exchange, HttpReply reply);

    Scheduler& m_scheduler;
    const HomeNetwork* const m_home;
    QNetworkAccessManager m_network;
    std::vector<std::shared_ptr<Exchange>> m_running;
};

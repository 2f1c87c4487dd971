#pragma once

#include "net/http.h"

#include <QNetworkAccessManager>

// HTTP over the network.
class NetworkHttpClient final : public HttpClient
{
public:
    explicit NetworkHttpClient(Scheduler& scheduler);
    ~NetworkHttpClient() override;

    HttpCall send(const HttpRequest& request, Done done) override;
    void sendDetached(const HttpRequest& request, Done done) override;

private:
    struct Exchange;
    std::shared_ptr<Exchange> start(const HttpRequest& request, Done done);
    QNetworkReply* ask(const HttpRequest& request);
    void listen(Exchange* exchange, const HttpRequest& request);
    void finish(Exchange* exchange, HttpReply reply);

    Scheduler& m_scheduler;
    QNetworkAccessManager m_network;
    std::vector<std::shared_ptr<Exchange>> m_running;
};

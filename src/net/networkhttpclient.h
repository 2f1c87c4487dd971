#pragma once

#include "net/homenetwork.h"
#include "net/http.h"

#include <QSet>

class Connections;

// HTTP over the network. With a home network nothing is asked that it bars. Whom it can't reach, and why,
// stands in the log.
class NetworkHttpClient final : public HttpClient
{
public:
    explicit NetworkHttpClient(Scheduler& scheduler, const HomeNetwork* home = nullptr);
    ~NetworkHttpClient() override;

    HttpCall send(const HttpRequest& request, Done done) override;
    void sendDetached(const HttpRequest& request, Done done) override;
    void leaveConnections(); // those that are open may be dead; what runs on them goes on

private:
    struct Exchange;
    std::shared_ptr<Exchange> start(const HttpRequest& request, Done done);
    void drop(const std::shared_ptr<Exchange>& exchange);
    void letIn();
    void findWay(Exchange* exchange);
    void ask(Exchange* exchange, const QList<QHostAddress>& addresses);
    void watch(Exchange* exchange);
    void silent(Exchange* exchange);
    void hear(Exchange* exchange);
    void take(Exchange* exchange);
    void redirect(Exchange* exchange, int status, const QUrl& target);
    void askAnew(Exchange* exchange);
    void finishSoon(Exchange* exchange, HttpReply::Outcome outcome, const QString& reason);
    void finish(Exchange* exchange, HttpReply reply, const QString& reason); // none for a good answer
    void log(const QUrl& url, const QString& reason);

    Scheduler& m_scheduler;
    const HomeNetwork* const m_home;
    std::shared_ptr<Connections> m_connections;
    QSet<QString> m_logged;
    std::vector<std::shared_ptr<Exchange>> m_running; // in the order in which they were asked for
    Timer m_next;
};

#pragma once

#include "device/platform.h"
#include "media/engine.h"
#include "media/standins.h"
#include "practice/server/timedhttp.h"
#include "tests/support/fakeconnection.h"

#include <map>
#include <optional>

// A web that a test plays. Answers take their time, as everywhere.
class FakeHttp final : public practice::TimedHttp
{
public:
    explicit FakeHttp(Scheduler& scheduler) : TimedHttp(scheduler) {}

    // Asked for each request; nothing: no answer comes in time. Without this function nobody can be reached.
    std::function<std::optional<HttpReply>(const HttpRequest&)> answer;
    Scheduler::Duration latency = 10ms;
    qint64 perSecond = 1 << 30;        // bytes of each answer
    std::vector<HttpRequest> requests; // all that were sent, also those given up since

    static HttpReply page(const QByteArray& body, int status = 200)
    {
        return {HttpReply::Answered, status, "text/xml", body};
    }

private:
    struct Exchange
    {
        HttpRequest request;
        Done done;
        Scheduler::Duration end;
        HttpReply reply = {};
        qint64 at = 0; // bytes that have come
    };

    void begin(const Call& call, const HttpRequest& request, const Done& done) override
    {
        requests.push_back(request);
        const Exchange exchange{request, done, m_scheduler.now() + request.longest()};
        const auto first = std::min(latency, request.timeout);
        after(call, first, [=, this] {
            const auto reply = answer ? answer(exchange.request) : HttpReply{};
            if (reply && reply->body.size() > exchange.request.sizeLimit) {
                finish(call, {.outcome = HttpReply::TooLarge}, exchange.done);
            } else if (reply && first < exchange.request.timeout) {
                Exchange answered = exchange;
                answered.reply = *reply;
                hand(call, answered);
            } else {
                after(call, exchange.request.timeout - first,
                      [=, this] { finish(call, {.outcome = HttpReply::TimedOut}, exchange.done); });
            }
        });
    }
    // The bytes of the next second, and so on.
    void hand(const Call& call, Exchange exchange)
    {
        auto& [request, done, end, reply, at] = exchange;
        const bool isInParts = request.onPart && reply.status / 100 == 2;
        const qint64 size = std::min(reply.body.size() - at, perSecond);
        const Scheduler::Duration takes(size * 1000 / perSecond);
        if (takes == 0ms || m_scheduler.now() >= end) {
            if (takes > 0ms)
                reply = {.outcome = HttpReply::TimedOut};
            else if (reply.outcome != HttpReply::Answered) // the connection broke behind these bytes
                reply = {.outcome = reply.outcome};
            else if (isInParts)
                reply.body.remove(0, at);
            finish(call, reply, done);
            return;
        }
        at += size;
        after(call, std::min(takes, end - m_scheduler.now()), [=, this] {
            if (isInParts)
                exchange.request.onPart(exchange.reply.body.mid(exchange.at - size, size),
                                        exchange.reply.body.size());
            if (!call.expired()) // it may have ended the request
                hand(call, exchange);
        });
    }
};

// Stores in memory. Secret ones are kept apart, so that a test can look for what lies in the clear.
class FakeStores final : public Stores
{
public:
    class Store final : public LocalStore
    {
    public:
        Value value(const QString& key) const override { return content.value(key); }
        void set(const QString& key, const Value& value) override
        {
            content.set(key, value);
            ++writes;
        }
        void remove(const QString& key) override { content.remove(key); }
        void clear() override { content.clear(); }
        QStringList keys() const override { return content.keys(); }

        Record content;
        int writes = 0;
    };
    Store& open(const QString& name) override { return plain[name]; }
    Store& secret(const QString& name) override { return secrets[name]; }

    std::map<QString, Store> plain;
    std::map<QString, Store> secrets;
};

class FakeDevice final : public DeviceInfo
{
public:
    QString os;
    QString description = QStringLiteral("Linux 6.1");
    int screenDpi = 160;
    QString languageCode = QStringLiteral("en");
    QString properties = QStringLiteral("/nowhere");
    QList<NetworkInterface> network{{QStringLiteral("wifi"), true}};

    void change(const QList<NetworkInterface>& interfaces)
    {
        network = interfaces;
        emit networkChanged();
    }

    QString osCode() const override { return os; }
    QString osDescription() const override { return description; }
    int dpi() const override { return screenDpi; }
    QString language() const override { return languageCode; }
    QString propertyFile() const override { return properties; }
    double freeMemory() const override { return 1e9; }
    double usedMemory() const override { return 2e8; }
    double privateMemory() const override { return 1e8; }
    QList<NetworkInterface> interfaces() const override { return network; }
};

class FakeSystem final : public System
{
public:
    QStringList opened; // in the browser
    bool hasBrowser = true;
    bool isAwake = false;
    bool hasQuit = false;

    bool openInBrowser(const QString& address) override
    {
        opened.append(address);
        return hasBrowser;
    }
    void keepAwake(bool on) override { isAwake = on; }
    void quit() override { hasQuit = true; }
};

// A machine in somebody's hand, before servers that others may use as well.
struct FakeMachine
{
    FakeMachine(Scheduler& time, HttpClient& web, rtmp::ConnectionMaker connections)
        : hardware(time), engine(media::makeEngine(time, web, hardware)),
          platform{time, web, stores, device, system, settings, std::move(connections), *engine}
    {}
    FakeMachine(Scheduler& time, HttpClient& web, const rtmp::Connector& mediaServers)
        : FakeMachine(time, web, [&time, mediaServers] { return rtmp::makeConnection(time, mediaServers); })
    {}

    FakeStores stores;
    FakeDevice device;
    FakeSystem system;
    Settings settings;
    media::StandIns hardware;
    std::unique_ptr<media::Engine> engine;
    Platform platform;
};

struct FakeServers
{
    ManualScheduler time;
    FakeHttp http{time};
    FakeServer media{time};
};

// All that lies outside the program, played by a test on a clock of its own.
struct FakePlatform : FakeServers, FakeMachine
{
    FakePlatform() : FakeMachine(time, http, media.maker()) {}
};

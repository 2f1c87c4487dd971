#pragma once

#include "rtmp/connection.h"

#include <algorithm>

// A media server that a test plays by hand. Every connection made through maker() is listed here, newest
// last, and waits for accept(), refuse() or fail(). It behaves as rtmp/connection.h says.
class FakeServer
{
public:
    explicit FakeServer(Scheduler& scheduler) : objects(scheduler) {}

    class Connection;
    rtmp::ConnectionMaker maker();

    rtmp::MemoryObjects objects; // the shared objects of every connection
    std::vector<Connection*> connections;
};

class FakeServer::Connection final : public rtmp::Connection
{
public:
    struct Request
    {
        QString name; // the first address of an attempt, the method of a call
        ValueList arguments;
        Answer answer = {};
        QStringList addresses = {}; // all of the attempt
    };

    explicit Connection(FakeServer& server) : m_server(server) { server.connections.push_back(this); }
    ~Connection() override
    {
        endSession();
        std::erase(m_server.connections, this);
    }

    // What the client did.
    std::vector<Request> attempts;
    std::vector<Request> calls;
    QStringList callNames() const
    {
        QStringList names;
        for (const auto& call : calls)
            names.append(call.name);
        return names;
    }
    const Request* lastCall(const QString& method) const
    {
        const auto found =
            std::find_if(calls.rbegin(), calls.rend(), [&](const auto& call) { return call.name == method; });
        return found == calls.rend() ? nullptr : &*found;
    }

    // What the server does.
    void accept(qsizetype way = 0) // one of the addresses
    {
        m_state = Open;
        answerOn(way);
        m_session = std::make_shared<bool>(true);
        report({rtmp::Status::Connected, QStringLiteral("NetConnection.Connect.Success"), {}, {}});
    }
    void refuse(const Value& application = {}, qsizetype way = 0)
    {
        m_state = Idle;
        answerOn(way);
        report({rtmp::Status::Rejected, QStringLiteral("NetConnection.Connect.Rejected"), {}, application});
    }
    void fail(bool isAnswered = false)
    {
        m_state = Idle;
        report({rtmp::Status::Failed, QStringLiteral("NetConnection.Connect.Failed"), {}, {}, isAnswered});
    }
    void drop() { close(); }
    Value callClient(const QString& method, const ValueList& arguments = {})
    {
        ++m_received;
        const auto handler = onCall;
        return handler ? handler(method, arguments) : Value();
    }

    // The client's side.
    void connect(const QStringList& addresses, const ValueList& arguments) override
    {
        m_state = Trying;
        m_address = addresses.first();
        attempts.push_back({m_address, arguments, {}, addresses});
    }
    void doubt() override { ++doubts; }
    int doubts = 0;
    void close() override
    {
        const bool wasOpen = m_state == Open;
        endSession();
        if (wasOpen)
            report({rtmp::Status::Closed, QStringLiteral("NetConnection.Connect.Closed"), {}, {}});
    }
    bool isConnected() const override { return m_state == Open; }
    QString address() const override { return m_address; }
    quint64 bytesReceived() const override { return m_received; }
    bool isReceiving() const override { return false; }
    bool isTrying() const { return m_state == Trying; }
    void call(const QString& method, const ValueList& arguments, Answer answer) override
    {
        if (isConnected())
            calls.push_back({method, arguments, std::move(answer)});
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name, rtmp::Content) override
    {
        return m_server.objects.open(name, m_session);
    }
    std::unique_ptr<rtmp::Stream> stream() override { return std::make_unique<Stream>(); }

private:
    enum State { Idle, Trying, Open };

    // Carries nothing: media is tested on the real connection.
    class Stream final : public rtmp::Stream
    {
        void publish(const QString&, Publish) override {}
        void send(const rtmp::MediaMessage&) override {}
        void sendData(const QString&, const ValueList&) override {}
        void play(const QString&, double) override {}
        void pause(bool) override {}
        void seek(quint32) override {}
        void setBufferLength(quint32) override {}
        void receiveAudio(bool) override {}
        void receiveVideo(bool) override {}
        void close() override {}
        Statistics statistics() const override { return {}; }
    };

    void answerOn(qsizetype way)
    {
        if (!attempts.empty()) // a test may not care for the way in
            m_address = attempts.back().addresses.at(way);
    }
    void endSession()
    {
        m_state = Idle;
        *m_session = false;
    }
    void report(const rtmp::Status& status)
    {
        if (const auto report = onStatus)
            report(status);
    }

    FakeServer& m_server;
    State m_state = Idle;
    QString m_address;
    std::shared_ptr<bool> m_session = std::make_shared<bool>(false);
    quint64 m_received = 0; // calls
};

inline rtmp::ConnectionMaker FakeServer::maker()
{
    return [this] { return std::make_unique<Connection>(*this); };
}

#include "rtmp/memorywire.h"

#include <algorithm>
#include <deque>
#include <vector>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {
class End;
}

struct MemoryWire::Network
{
    Scheduler& scheduler;
    Scheduler::Duration latency;
    MemoryWire* wire; // nothing once it is gone
    Pieces pieces = Pieces::AsWritten;
    double bytesPerSecond = 0; // 0: as many as there are
    qint64 modem = 0;          // bytes that it takes ahead
    std::vector<End*> ends;
};

namespace {

class End final : public Transport
{
public:
    explicit End(std::shared_ptr<MemoryWire::Network> network) : m_network(std::move(network))
    {
        m_network->ends.push_back(this);
    }
    ~End() override
    {
        close();
        std::erase(m_network->ends, this);
    }

    // Of a client: the question travels to whoever accepts, and the answer back.
    void connect(const Address& address)
    {
        m_next = after(m_network->latency, [this, address] {
            const auto* const wire = m_network->wire;
            const auto accept = wire ? wire->onAccept : nullptr;
            const auto gate = wire && wire->gate ? wire->gate(address) : MemoryWire::Gate::Open;
            if (gate == MemoryWire::Gate::Silent)
                return;
            if (!accept || gate == MemoryWire::Gate::Closed) {
                end(u"Nobody accepts the connection."_s);
                return;
            }
            auto server = std::make_unique<End>(m_network);
            server->m_isOpen = true;
            server->m_other = this;
            m_other = server.get();
            m_next = after(m_network->latency, [this] { open(); });
            accept(std::move(server));
        });
    }

    void write(const QByteArray& bytes) override
    {
        if (!m_isOpen)
            m_early += bytes;
        else if (m_other && !isSilent)
            pass(bytes);
    }
    void close() override
    {
        End* const other = m_other;
        forget();
        if (other)
            other->receive({}, sent(0));
    }
    qint64 unsent() const override
    {
        const double waits = std::max(0., m_sentAll - now());
        const auto bytes = qint64(waits * m_network->bytesPerSecond / 1000);
        return m_early.size() + std::max<qint64>(bytes - m_network->modem, 0);
    }

    void stall(Scheduler::Duration length)
    {
        m_sentAll = std::max(m_sentAll, now()) + double(length.count());
    }
    bool isSilent = false;
    bool isJoined() const { return m_other != nullptr; }
    void cut()
    {
        forget();
        receive({}, now());
    }

private:
    struct Arrival
    {
        Scheduler::Duration due;
        QByteArray bytes; // none: the other side is gone
    };

    Timer after(Scheduler::Duration delay, Scheduler::Task task)
    {
        return m_network->scheduler.after(delay, std::move(task));
    }
    // On a narrow line what is large comes bit by bit.
    void pass(const QByteArray& bytes)
    {
        const double rate = m_network->bytesPerSecond;
        const qsizetype most = rate > 0 ? std::max<qsizetype>(1, qsizetype(rate)) : bytes.size();
        for (qsizetype at = 0; at < bytes.size(); at += most) {
            const QByteArray piece = bytes.mid(at, most);
            m_other->receive(piece, sent(piece.size()));
        }
    }
    void open()
    {
        m_isOpen = true;
        write(std::exchange(m_early, {}));
        waitForNext();
        if (const auto report = onOpen)
            report();
    }
    double now() const { return double(m_network->scheduler.now().count()); }
    // When so much more will be on its way.
    double sent(qsizetype size)
    {
        const double rate = m_network->bytesPerSecond;
        return m_sentAll = std::max(m_sentAll, now()) + (rate > 0 ? double(size) * 1000 / rate : 0);
    }
    void receive(const QByteArray& bytes, double sent)
    {
        const auto due = Scheduler::Duration(qint64(sent)) + m_network->latency;
        if (m_network->pieces == MemoryWire::Pieces::Bytes && !bytes.isEmpty()) {
            for (const char byte : bytes)
                m_arrivals.push_back({due, QByteArray(1, byte)});
        } else
            m_arrivals.push_back({due, bytes});
        if (m_isOpen && !m_next.active())
            waitForNext();
    }
    void waitForNext()
    {
        if (!m_arrivals.empty())
            m_next = after(m_arrivals.front().due - m_network->scheduler.now(), [this] { arrive(); });
    }
    void arrive()
    {
        const auto next = [this] {
            auto arrival = std::move(m_arrivals.front());
            m_arrivals.pop_front();
            return arrival.bytes;
        };
        QByteArray bytes = next();
        if (bytes.isEmpty()) {
            end(u"The connection is closed."_s);
            return;
        }
        const auto now = m_network->scheduler.now();
        while (m_network->pieces == MemoryWire::Pieces::Merged && !m_arrivals.empty() &&
               m_arrivals.front().due <= now && !m_arrivals.front().bytes.isEmpty())
            bytes += next();
        waitForNext();
        if (const auto report = onBytes)
            report(bytes);
    }
    void end(const QString& reason)
    {
        forget();
        if (const auto report = onClosed)
            report(reason);
    }
    void forget()
    {
        if (End* const other = std::exchange(m_other, nullptr))
            other->m_other = nullptr;
        m_arrivals.clear();
        m_next.cancel();
    }

    std::shared_ptr<MemoryWire::Network> m_network;
    End* m_other = nullptr;
    bool m_isOpen = false;
    QByteArray m_early;
    double m_sentAll = 0; // ms, when what was written will be on its way
    std::deque<Arrival> m_arrivals;
    Timer m_next;
};

} // namespace

MemoryWire::MemoryWire(Scheduler& scheduler, Scheduler::Duration latency)
    : m_network(new Network{scheduler, latency, this})
{}

MemoryWire::~MemoryWire() { m_network->wire = nullptr; }

Connector MemoryWire::connector()
{
    return [network = m_network](const Address& address) {
        auto client = std::make_unique<End>(network);
        client->connect(address);
        return client;
    };
}

void MemoryWire::stall(Scheduler::Duration length)
{
    for (End* const end : m_network->ends)
        end->stall(length);
}

void MemoryWire::drop()
{
    std::vector<End*> joined;
    std::copy_if(m_network->ends.begin(), m_network->ends.end(), std::back_inserter(joined),
                 [](const End* end) { return end->isJoined(); });
    for (End* end : joined)
        end->cut();
}

void MemoryWire::fallSilent()
{
    for (End* end : m_network->ends)
        end->isSilent = true;
}

void MemoryWire::setPieces(Pieces pieces) { m_network->pieces = pieces; }
void MemoryWire::narrow(double bytesPerSecond, qint64 modem)
{
    m_network->bytesPerSecond = bytesPerSecond;
    m_network->modem = modem;
}

} // namespace rtmp

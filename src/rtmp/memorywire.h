#pragma once

#include "base/scheduler.h"
#include "rtmp/transport.h"

namespace rtmp {

// A network without sockets: whoever connects through it meets the one that accepts, on the scheduler's
// clock.
class MemoryWire
{
public:
    explicit MemoryWire(Scheduler& scheduler, Scheduler::Duration latency = 0ms);
    ~MemoryWire();

    Connector connector(); // for clients; may outlive the wire, which then refuses
    // The server's end of a new connection. As long as nobody accepts, connecting fails.
    std::function<void(std::unique_ptr<Transport>)> onAccept;

    // What a network does with whoever begins to connect. A silent one takes the question, and nothing comes.
    enum class Gate { Open, Closed, Silent };
    std::function<Gate(const Address&)> gate;

    void drop();       // cuts what is open now: both sides hear of it, what was on its way is lost
    void fallSilent(); // what is open now takes everything and brings nothing, and nobody says so

    // How the bytes arrive: one piece for each write, one for each byte, or all that fell due in one.
    enum class Pieces { AsWritten, Bytes, Merged };
    void setPieces(Pieces pieces);

    // From now on each connection carries so much in each direction; the rest waits. 0: all at once. Nobody
    // sees wait what a modem has taken: so many bytes ahead.
    void narrow(double bytesPerSecond, qint64 modem = 0);
    void stall(Scheduler::Duration length); // nothing gets through for so long; then all of it does

    struct Network;

private:
    std::shared_ptr<Network> m_network;
};

} // namespace rtmp

#pragma once

#include "base/scheduler.h"
#include "rtmp/transport.h"

class QTcpSocket;

namespace rtmp {

Connector tcpConnector(Scheduler& scheduler);

// A socket that a server has accepted.
std::unique_ptr<Transport> tcpTransport(Scheduler& scheduler, std::unique_ptr<QTcpSocket> socket);

} // namespace rtmp

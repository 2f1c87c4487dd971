#pragma once

#include "rtmp/transport.h"

class QTcpSocket;

namespace rtmp {

Connector tcpConnector();

// A socket that a server has accepted.
std::unique_ptr<Transport> tcpTransport(std::unique_ptr<QTcpSocket> socket);

} // namespace rtmp

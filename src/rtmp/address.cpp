/*
 * Splits an RTMP address into its parts and joins them again. What doesn't fit the pattern is read
 * as a default Address, and text() spells out the port even where it was left out.
 */
#include "rtmp/transport.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

// The prefix covers rtmpte too.
int defaultPort(const QString& protocol) { return protocol.startsWith("rtmpt"_L1) ? 80 : 1935; }

} // namespace

Address Address::read(const QString& text)
{
    static const QRegularExpression form(
        uR"(^(rtmp|rtmpt|rtmpe|rtmpte)://(\[[^\]]+\]|[^/:]+)(?::(\d+))?(?:/(.*))?$)"_s,
        QRegularExpression::CaseInsensitiveOption);
    const auto match = form.match(text.trimmed());
    if (!match.hasMatch())
        return {};
    Address address;
    address.protocol = match.captured(1).toLower();
    address.host = match.captured(2).remove(u'[').remove(u']');
    // Digits too large for toInt() give 0, so the range check below refuses them just as it
    // refuses 65,536.
    address.port = match.hasCaptured(3) ? match.captured(3).toInt() : defaultPort(address.protocol);
    address.app = match.captured(4);
    return address.port > 0 && address.port <= 0xffff ? address : Address();
}

QString Address::text() const
{
    const bool isIpV6 = host.contains(u':');
    return u"%1://%2:%3/%4"_s.arg(protocol, isIpV6 ? u'[' + host + u']' : host, QString::number(port), app);
}

} // namespace rtmp

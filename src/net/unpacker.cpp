#include "net/unpacker.h"

QByteArray Unpacker::next()
{
    constexpr qsizetype atOnce = 256 << 10;
    if (isWhole() || failed())
        return {};
    QByteArray part(atOnce, Qt::Uninitialized);
    m_stream.next_in = reinterpret_cast<Bytef*>(m_packed.data());
    m_stream.avail_in = uInt(m_packed.size());
    m_stream.next_out = reinterpret_cast<Bytef*>(part.data());
    m_stream.avail_out = uInt(part.size());
    m_state = inflate(&m_stream, Z_NO_FLUSH);
    part.chop(qsizetype(m_stream.avail_out));
    m_packed.remove(0, m_packed.size() - qsizetype(m_stream.avail_in));
    return part;
}

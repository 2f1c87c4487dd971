#pragma once

#include <QByteArray>
#include <zlib.h>

// Unpacks what a host has compressed, a part at a time: a few bytes can stand for very many.
class Unpacker
{
public:
    Unpacker() { inflateInit2(&m_stream, gzipOrZlib); }
    Unpacker(const Unpacker&) = delete;
    Unpacker& operator=(const Unpacker&) = delete;
    ~Unpacker() { inflateEnd(&m_stream); }

    void add(const QByteArray& packed)
    {
        if (m_state != Z_STREAM_END) // what a host sends behind the end is nothing to keep
            m_packed += packed;
        m_isEmpty &= packed.isEmpty();
    }
    QByteArray next(); // empty when more has to come first
    // Some hosts call an empty answer packed.
    bool isWhole() const { return m_state == Z_STREAM_END || m_isEmpty; }
    bool failed() const { return m_state != Z_OK && m_state != Z_BUF_ERROR && m_state != Z_STREAM_END; }

private:
    static constexpr int gzipOrZlib = 15 + 32;
    z_stream m_stream{};
    int m_state = Z_OK;
    bool m_isEmpty = true;
    QByteArray m_packed;
};

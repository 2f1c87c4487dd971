/*
 * Reads and writes the big-endian fields that the AMF code is built on. The reader walks over
 * bytes it doesn't own, so these must outlive it and the pieces from take(). The writer keeps no
 * position and only appends, which lets several writers take turns on one array.
 */
#pragma once

#include <QByteArray>
#include <QByteArrayView>
#include <QtEndian>
#include <bit>

namespace rtmp {

// Big-endian numbers and pieces out of somebody else's bytes. Reading past the end gives zeros and is
// remembered, so that a parser may check once after a group of fields.
class ByteReader
{
public:
    explicit ByteReader(QByteArrayView bytes) : m_at(bytes.data()), m_end(bytes.data() + bytes.size()) {}

    qsizetype left() const { return m_end - m_at; }
    bool failed() const { return m_failed; }
    void fail()
    {
        m_failed = true;
        // With nothing left, loops that run on left() end, and later reads of fields fail too.
        m_at = m_end;
    }

    QByteArrayView take(qsizetype count)
    {
        if (count < 0 || count > left()) {
            fail();
            return {};
        }
        const QByteArrayView piece(m_at, count);
        m_at += count;
        return piece;
    }

    // The cast keeps a byte of 0xff at 255, apart from the -1 that stands for the end. Looking
    // past the end is no failure.
    int peek() const { return m_at == m_end ? -1 : quint8(*m_at); }
    quint8 u8() { return m_at == m_end ? (fail(), quint8(0)) : quint8(*m_at++); }
    quint16 u16() { return number<quint16>(); }
    quint32 u24()
    {
        // A statement of its own, because C++ doesn't fix which side of | is evaluated first, and
        // the high byte must be read first.
        const auto high = quint32(u8()) << 16;
        return high | u16();
    }
    quint32 u32() { return number<quint32>(); }
    double real() { return std::bit_cast<double>(number<quint64>()); }

private:
    template <class T>
    T number()
    {
        const auto piece = take(sizeof(T));
        return piece.isEmpty() ? T(0) : qFromBigEndian<T>(piece.data());
    }

    const char* m_at;
    const char* m_end;
    bool m_failed = false;
};

class ByteWriter
{
public:
    explicit ByteWriter(QByteArray& out) : m_out(out) {}

    void u8(quint8 value) { m_out.append(char(value)); }
    void u16(quint16 value) { number(value); }
    void u24(quint32 value)
    {
        u8(quint8(value >> 16));
        u16(quint16(value));
    }
    void u32(quint32 value) { number(value); }
    void real(double value) { number(std::bit_cast<quint64>(value)); }
    void bytes(QByteArrayView bytes) { m_out.append(bytes); }

private:
    template <class T>
    void number(T value)
    {
        const T bigEndian = qToBigEndian(value);
        m_out.append(reinterpret_cast<const char*>(&bigEndian), sizeof bigEndian);
    }

    QByteArray& m_out;
};

} // namespace rtmp

#pragma once

#include <QByteArray>
#include <QHash>
#include <optional>
#include <utility>

// Takes the answer to one GET out of the bytes of an HTTP/1.1 connection, from a host that nobody vouches
// for.
class AnswerReader
{
public:
    enum State { Head, Body, Done, Failed };
    static constexpr qsizetype largestHead = 64 << 10; // with all that isn't the body

    void add(const QByteArray& bytes);
    void end(); // of the connection, with which some answers end
    State state() const { return m_state; }

    // Known once the head has been read.
    int status() const { return m_status; }
    QByteArray header(const QByteArray& lowerCaseName) const { return m_headers.value(lowerCaseName); }
    bool keepsConnection() const; // for another question, once all is there
    QByteArray takeBody() { return std::exchange(m_body, {}); }

private:
    std::optional<QByteArray> takeLine();
    void readHeadLine(const QByteArray& line);
    void beginBody();
    void readChunkLine(const QByteArray& line);
    void takeBytes();

    State m_state = Head;
    QByteArray m_buffer; // not understood yet
    QHash<QByteArray, QByteArray> m_headers;
    int m_status = 0;
    bool m_isOfToday = false; // HTTP/1.1, where connections stay open
    qsizetype m_overhead = 0;
    bool m_isInChunks = false, m_isLastChunk = false;
    qint64 m_left = 0; // of the body or of its chunk
    QByteArray m_body;
};

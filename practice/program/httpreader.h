#pragma once

#include "practice/server/web.h"

#include <optional>

namespace practice {

// Takes requests out of the bytes of one HTTP/1.1 connection. Strict: what it doesn't understand whole is
// refused, and then nothing more is read.
class HttpReader
{
public:
    struct Refusal
    {
        int status = 400;
        QByteArray reason;
    };

    void add(const QByteArray& bytes);
    std::optional<WebRequest> next(); // nothing until a request is complete
    const std::optional<Refusal>& refusal() const { return m_refusal; }
    bool keepsConnection() const { return m_keepsConnection; } // after the last request

private:
    std::optional<qsizetype> readHead(const QByteArray& head); // the length of the body
    bool readTarget(const QByteArray& target);
    std::nullopt_t refuse(int status, const QByteArray& reason);

    QByteArray m_buffer;
    std::optional<WebRequest> m_request; // whose head has been read
    qsizetype m_bodySize = 0;
    bool m_keepsConnection = true;
    std::optional<Refusal> m_refusal;
};

QHash<QString, QString> readForm(const QByteArray& encoded);

} // namespace practice

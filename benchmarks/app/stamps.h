/*
 * Gives the benchmark processes one clock and a transport that reports the bytes passing through
 * another. Incoming bytes are reported before they are handed on, outgoing ones after the inner
 * write returns.
 */
#pragma once

#include "rtmp/transport.h"

#include <chrono>

// One clock for all processes.
using Moment = std::chrono::steady_clock::time_point;
inline Moment now() { return std::chrono::steady_clock::now(); }

// Passes everything on, and tells when bytes went by.
class StampedTransport final : public rtmp::Transport
{
public:
    using Report = std::function<void()>;
    // Both reports are called untested, so neither may be empty.
    StampedTransport(std::unique_ptr<rtmp::Transport> inner, Report onRead, Report onWritten)
        : m_inner(std::move(inner)), m_onRead(std::move(onRead)), m_onWritten(std::move(onWritten))
    {
        // Looks up onOpen at the time of the call, so it may be set after the wrapping. The copy
        // stays whole if the callback replaces onOpen.
        m_inner->onOpen = [this] {
            if (const auto report = onOpen)
                report();
        };
        m_inner->onBytes = [this](const QByteArray& bytes) {
            m_onRead();
            if (const auto report = onBytes)
                report(bytes);
        };
        m_inner->onClosed = [this](const QString& reason) {
            if (const auto report = onClosed)
                report(reason);
        };
    }
    void write(const QByteArray& bytes) override
    {
        m_inner->write(bytes);
        m_onWritten();
    }
    void close() override { m_inner->close(); }
    qint64 unsent() const override { return m_inner->unsent(); }

private:
    std::unique_ptr<rtmp::Transport> m_inner;
    Report m_onRead, m_onWritten;
};

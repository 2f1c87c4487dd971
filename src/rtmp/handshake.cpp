#include "rtmp/handshake.h"

namespace rtmp {

namespace {

constexpr char plainVersion = 3;

} // namespace

Handshake::Handshake(Role role) : m_role(role), m_own(randomBlock())
{
    if (role == Role::Client)
        sign(m_own, Signer::Player, 0);
}

QByteArray Handshake::opening() const { return m_role == Role::Client ? plainVersion + m_own : QByteArray(); }

QByteArray Handshake::add(const QByteArray& bytes)
{
    m_input += bytes;
    QByteArray reply;
    if (!m_hasAnswered) {
        if (!m_input.isEmpty() && m_input[0] != plainVersion)
            m_state = State::Failed;
        if (m_state == State::Failed || m_input.size() <= blockSize)
            return {};
        reply = answer(m_input.mid(1, blockSize));
        m_input.remove(0, 1 + blockSize);
        m_hasAnswered = true;
    }
    if (m_input.size() >= blockSize) {
        m_input.remove(0, blockSize); // the other side's answer, on which nothing depends
        m_state = State::Done;
    }
    return reply;
}

QByteArray Handshake::answer(const QByteArray& block)
{
    const bool isClient = m_role == Role::Client;
    const auto signature = findSignature(block, isClient ? Signer::Server : Signer::Player);
    const QByteArray answer =
        signature ? signedAnswer(*signature, isClient ? Signer::Player : Signer::Server) : block;
    if (isClient)
        return answer;
    if (signature)
        sign(m_own, Signer::Server, signature->scheme);
    return plainVersion + m_own + answer;
}

} // namespace rtmp

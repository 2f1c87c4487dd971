#include "rtmp/handshake.h"

namespace rtmp {

namespace {

constexpr char plain = 3;
constexpr char encrypted = 6;

void insertKey(QByteArray& block, const KeyExchange& keys, int scheme)
{
    block.replace(keyPlace(block, scheme), publicKeySize, keys.publicKey());
}

} // namespace

Handshake::Handshake(Role role)
    : m_isClient(role != Role::Server), m_isEncrypted(role == Role::EncryptingClient), m_own(randomBlock())
{
    if (m_isEncrypted)
        insertKey(m_own, m_keys.emplace(), 0);
    if (m_isClient)
        sign(m_own, Signer::Player, 0);
}

QByteArray Handshake::opening() const
{
    return m_isClient ? (m_isEncrypted ? encrypted : plain) + m_own : QByteArray();
}

QByteArray Handshake::add(const QByteArray& bytes)
{
    m_input += bytes;
    QByteArray reply;
    if (!m_hasAnswered && !m_input.isEmpty()) {
        const char version = m_input[0];
        if (!m_isClient)
            m_isEncrypted = version == encrypted;
        if (version != (m_isEncrypted ? encrypted : plain))
            m_state = State::Failed;
        if (m_state == State::Failed || m_input.size() <= blockSize)
            return {};
        reply = answer(m_input.mid(1, blockSize));
        m_input.remove(0, 1 + blockSize);
        m_hasAnswered = true;
    }
    if (m_state == State::Running && m_input.size() >= blockSize) {
        m_input.remove(0, blockSize); // the other side's answer, on which nothing depends
        m_state = State::Done;
    }
    return reply;
}

QByteArray Handshake::answer(const QByteArray& block)
{
    const auto signature = findSignature(block, m_isClient ? Signer::Server : Signer::Player);
    if (m_isEncrypted && !agree(block, signature)) {
        m_state = State::Failed;
        return {};
    }
    const QByteArray answer =
        signature ? signedAnswer(*signature, m_isClient ? Signer::Player : Signer::Server) : block;
    if (m_isClient)
        return answer;
    if (signature)
        sign(m_own, Signer::Server, signature->scheme);
    return (m_isEncrypted ? encrypted : plain) + m_own + answer;
}

// The other side's key stands where its signature says.
bool Handshake::agree(const QByteArray& block, const std::optional<Signature>& signature)
{
    if (!signature)
        return false;
    if (!m_isClient)
        insertKey(m_own, m_keys.emplace(), signature->scheme);
    m_ciphers = m_keys->ciphers(block.mid(keyPlace(block, signature->scheme), publicKeySize));
    return m_ciphers.has_value();
}

} // namespace rtmp

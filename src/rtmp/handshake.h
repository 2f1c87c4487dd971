#pragma once

#include "rtmp/encryption.h"
#include "rtmp/signature.h"

namespace rtmp {

// The exchange of random blocks that opens every connection. It signs its blocks, because some servers talk
// to known players only, and goes on without when the other side doesn't. A client may ask for encryption.
class Handshake
{
public:
    enum class Role { Client, EncryptingClient, Server };
    enum class State { Running, Done, Failed };
    explicit Handshake(Role role);

    QByteArray opening() const;              // what is sent before the other side has said anything
    QByteArray add(const QByteArray& bytes); // gives what to answer
    State state() const { return m_state; }

    // Once done: what came behind the handshake, and how it and everything later is encrypted.
    const QByteArray& rest() const { return m_input; }
    const std::optional<Ciphers>& ciphers() const { return m_ciphers; }

private:
    QByteArray answer(const QByteArray& block);
    bool agree(const QByteArray& block, const std::optional<Signature>& signature);

    bool m_isClient;
    bool m_isEncrypted;
    State m_state = State::Running;
    std::optional<KeyExchange> m_keys;
    std::optional<Ciphers> m_ciphers;
    QByteArray m_own;
    QByteArray m_input;
    bool m_hasAnswered = false;
};

} // namespace rtmp

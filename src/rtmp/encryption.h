#pragma once

#include <QByteArray>
#include <array>
#include <optional>

namespace rtmp {

// The stream cipher of encrypted connections. It keeps curious neighbours out and no more: the protocol
// allows no better one.
class Rc4
{
public:
    explicit Rc4(const QByteArray& key);
    void apply(QByteArray& bytes);

private:
    std::array<quint8, 256> m_state;
    quint8 m_i = 0;
    quint8 m_j = 0;
};

struct Ciphers
{
    Rc4 sending;
    Rc4 receiving;
};

constexpr qsizetype publicKeySize = 128;

// One side's half of the agreement on a secret.
class KeyExchange
{
public:
    KeyExchange();
    const QByteArray& publicKey() const { return m_publicKey; }
    std::optional<Ciphers> ciphers(const QByteArray& otherKey) const; // nothing when the key is none

private:
    QByteArray m_privateKey;
    QByteArray m_publicKey;
};

} // namespace rtmp

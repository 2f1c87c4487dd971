#pragma once

#include <QByteArray>
#include <optional>

namespace rtmp {

// The signed form of the blocks that open a connection.
constexpr qsizetype blockSize = 1536;

enum class Signer { Player, Server };

struct Signature
{
    int scheme = 0; // which of the two places in the block
    QByteArray digest;
};

QByteArray randomBytes(qsizetype count);
QByteArray hmac(const QByteArray& key, const QByteArray& bytes);

QByteArray randomBlock();
Signature sign(QByteArray& block, Signer by, int scheme);
std::optional<Signature> findSignature(const QByteArray& block, Signer by);

// Where an encrypted connection's public key stands in a block. Signing comes after it.
qsizetype keyPlace(const QByteArray& block, int scheme);

// The block with which the signer answers a signed block.
QByteArray signedAnswer(const Signature& other, Signer by);

} // namespace rtmp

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

QByteArray randomBlock();
Signature sign(QByteArray& block, Signer by, int scheme);
std::optional<Signature> findSignature(const QByteArray& block, Signer by);

// The block with which the signer answers a signed block.
QByteArray signedAnswer(const Signature& other, Signer by);

} // namespace rtmp

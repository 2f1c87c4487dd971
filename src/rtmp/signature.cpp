#include "rtmp/signature.h"

#include <QMessageAuthenticationCode>
#include <QRandomGenerator>

namespace rtmp {

namespace {

constexpr qsizetype digestSize = 32;
constexpr int schemes = 2;
constexpr char version[] = {9, 0, 124, 2}; // any but zeros, which would mean that nothing is signed

QByteArray key(Signer by)
{
    return by == Signer::Player ? "Genuine Adobe Flash Player 001" : "Genuine Adobe Flash Media Server 001";
}

QByteArray longKey(Signer by)
{
    static const auto tail =
        QByteArray::fromHex("f0eec24a8068bee82e00d0d1029e7e576eec5d2d29806fab93b8e636cfeb31ae");
    return key(by) + tail;
}

QByteArray digestOf(const QByteArray& bytes, const QByteArray& key)
{
    return QMessageAuthenticationCode::hash(bytes, key, QCryptographicHash::Sha256);
}

qsizetype digestPlace(const QByteArray& block, int scheme)
{
    const qsizetype start = scheme == 0 ? 8 : 772;
    int sum = 0;
    for (qsizetype i = 0; i < 4; ++i)
        sum += uchar(block[start + i]);
    return start + 4 + sum % 728;
}

QByteArray expectedDigest(QByteArray block, qsizetype place, Signer by)
{
    return digestOf(block.remove(place, digestSize), key(by));
}

void fillRandomly(QByteArray& block, qsizetype from)
{
    auto* random = QRandomGenerator::global();
    for (qsizetype i = from; i < block.size(); ++i)
        block[i] = char(random->generate());
}

} // namespace

QByteArray randomBlock()
{
    QByteArray block(blockSize, '\0');
    std::copy(std::begin(version), std::end(version), block.begin() + 4);
    fillRandomly(block, 8);
    return block;
}

Signature sign(QByteArray& block, Signer by, int scheme)
{
    const auto place = digestPlace(block, scheme);
    const auto digest = expectedDigest(block, place, by);
    block.replace(place, digestSize, digest);
    return {scheme, digest};
}

std::optional<Signature> findSignature(const QByteArray& block, Signer by)
{
    for (int scheme = 0; scheme < schemes; ++scheme) {
        const auto place = digestPlace(block, scheme);
        const auto digest = block.mid(place, digestSize);
        if (digest == expectedDigest(block, place, by))
            return Signature{scheme, digest};
    }
    return {};
}

QByteArray signedAnswer(const Signature& other, Signer by)
{
    QByteArray block(blockSize - digestSize, '\0');
    fillRandomly(block, 0);
    return block + digestOf(block, digestOf(other.digest, longKey(by)));
}

} // namespace rtmp

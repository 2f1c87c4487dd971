/*
 * Creates and checks the signed handshake blocks. A digest lies inside the block at a place
 * computed from four of its other bytes, and it covers everything but itself. There are two
 * layouts, so a reader tries both, while a signer is told which to use. Blocks must have the full
 * blockSize, as the offsets are fixed.
 */
#include "rtmp/signature.h"

#include <QMessageAuthenticationCode>
#include <QRandomGenerator>
#include <algorithm>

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

// Four bytes of the block say where something stands.
int sumAt(const QByteArray& block, qsizetype at)
{
    int sum = 0;
    for (const char byte : QByteArrayView(block).sliced(at, 4))
        sum += uchar(byte);
    return sum;
}

// Scheme 0 gives 12 to 739, anything else 776 to 1503, so the 32 bytes fit. Bytes 1, 2, 3, 4 at 8
// sum to 10 and give 22. The summed bytes lie before the digest, so writing it doesn't move its
// place.
qsizetype digestPlace(const QByteArray& block, int scheme)
{
    return scheme == 0 ? 12 + sumAt(block, 8) % 728 : 776 + sumAt(block, 772) % 728;
}

QByteArray expectedDigest(QByteArray block, qsizetype place, Signer by)
{
    return hmac(key(by), block.remove(place, digestSize));
}

} // namespace

QByteArray randomBytes(qsizetype count)
{
    QByteArray bytes(count, '\0');
    std::generate(bytes.begin(), bytes.end(), [] { return char(QRandomGenerator::system()->generate()); });
    return bytes;
}

QByteArray hmac(const QByteArray& key, const QByteArray& bytes)
{
    // Qt takes the message first and the key second.
    return QMessageAuthenticationCode::hash(bytes, key, QCryptographicHash::Sha256);
}

QByteArray randomBlock()
{
    const QByteArray time(4, '\0');
    // The explicit size matters, since version contains a zero byte. 4 + 4 + 1528 make 1536.
    return time + QByteArray(version, sizeof version) + randomBytes(blockSize - 8);
}

// Gives 772 to 1403 for scheme 0 and 8 to 639 otherwise, the opposite half from the same scheme's
// digest.
qsizetype keyPlace(const QByteArray& block, int scheme)
{
    return scheme == 0 ? 772 + sumAt(block, 1532) % 632 : 8 + sumAt(block, 768) % 632;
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
    const QByteArray block = randomBytes(blockSize - digestSize);
    // The other side's digest yields the key for the last 32 bytes, which ties the answer to that
    // block.
    return block + hmac(hmac(longKey(by), other.digest), block);
}

} // namespace rtmp

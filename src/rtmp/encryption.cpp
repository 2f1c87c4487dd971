#include "rtmp/encryption.h"

#include "rtmp/signature.h"

#include <numeric>
#include <openssl/bn.h>

namespace rtmp {

namespace {

struct Free
{
    void operator()(BIGNUM* number) const { BN_clear_free(number); }
    void operator()(BN_CTX* context) const { BN_CTX_free(context); }
};
using Number = std::unique_ptr<BIGNUM, Free>;

Number number(const QByteArray& bytes)
{
    return Number(BN_bin2bn(reinterpret_cast<const uchar*>(bytes.constData()), int(bytes.size()), nullptr));
}

const Number& prime()
{
    static const Number prime(BN_get_rfc2409_prime_1024(nullptr));
    return prime;
}

QByteArray power(const Number& base, const QByteArray& exponent)
{
    const std::unique_ptr<BN_CTX, Free> context(BN_CTX_new());
    const Number secret = number(exponent), result(BN_new());
    BN_set_flags(secret.get(), BN_FLG_CONSTTIME);
    BN_mod_exp(result.get(), base.get(), secret.get(), prime().get(), context.get());
    QByteArray bytes(publicKeySize, '\0');
    BN_bn2binpad(result.get(), reinterpret_cast<uchar*>(bytes.data()), int(bytes.size()));
    return bytes;
}

// Both sides drop the first bytes, which tell too much about the key.
Rc4 cipher(const QByteArray& secret, const QByteArray& publicKey)
{
    Rc4 cipher(hmac(secret, publicKey).left(16));
    QByteArray dropped(blockSize, '\0');
    cipher.apply(dropped);
    return cipher;
}

} // namespace

Rc4::Rc4(const QByteArray& key)
{
    std::iota(m_state.begin(), m_state.end(), quint8(0));
    quint8 j = 0;
    for (int i = 0; i < 256; ++i) {
        j += m_state[size_t(i)] + quint8(key[i % key.size()]);
        std::swap(m_state[size_t(i)], m_state[j]);
    }
}

void Rc4::apply(QByteArray& bytes)
{
    for (char& byte : bytes) {
        m_j += m_state[++m_i];
        std::swap(m_state[m_i], m_state[m_j]);
        byte ^= char(m_state[quint8(m_state[m_i] + m_state[m_j])]);
    }
}

KeyExchange::KeyExchange() : m_privateKey(randomBytes(publicKeySize))
{
    const Number generator = number(QByteArray(1, '\2'));
    m_publicKey = power(generator, m_privateKey);
}

std::optional<Ciphers> KeyExchange::ciphers(const QByteArray& otherKey) const
{
    const Number other = number(otherKey), limit(BN_dup(prime().get()));
    BN_sub_word(limit.get(), 1);
    if (BN_is_zero(other.get()) || BN_is_one(other.get()) || BN_cmp(other.get(), limit.get()) >= 0)
        return {}; // would make the secret known to everybody
    const QByteArray secret = power(other, m_privateKey);
    return Ciphers{cipher(secret, otherKey), cipher(secret, m_publicKey)};
}

} // namespace rtmp

/*
 * Encrypts and decrypts byte arrays with AES-256-GCM through OpenSSL. Sealed bytes are the nonce
 * (12), the tag (16) and then the ciphertext, which is as long as the plain text: 5 bytes become
 * 33. seal() and open() must agree on this layout, or what is already stored can't be read any
 * more.
 */
#include "device/sealing.h"

#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace {

constexpr int nonceSize = 12;
constexpr int tagSize = 16;

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
Context makeContext() { return Context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free); }

unsigned char* raw(QByteArray& bytes, int offset = 0)
{
    return reinterpret_cast<unsigned char*>(bytes.data()) + offset;
}
const unsigned char* raw(const QByteArray& bytes, int offset = 0)
{
    return reinterpret_cast<const unsigned char*>(bytes.constData()) + offset;
}

} // namespace

namespace sealing {

QByteArray randomBytes(int count)
{
    QByteArray bytes(count, Qt::Uninitialized);
    if (RAND_bytes(raw(bytes), count) != 1)
        qFatal("the system gives no random numbers");
    return bytes;
}

QByteArray seal(const QByteArray& plain, const QByteArray& key)
{
    Q_ASSERT(key.size() == 32);
    // A new nonce for each call: GCM protects nothing once a nonce comes twice with the same key.
    QByteArray sealed = randomBytes(nonceSize);
    sealed.resize(nonceSize + tagSize + plain.size());
    const auto context = makeContext();
    int written = 0;
    // The order is fixed: the tag exists only after the final step, and it then goes into the gap
    // left between nonce and ciphertext.
    const bool ok =
        EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, raw(key), raw(sealed)) == 1 &&
        EVP_EncryptUpdate(context.get(), raw(sealed, nonceSize + tagSize), &written, raw(plain),
                          int(plain.size())) == 1 &&
        EVP_EncryptFinal_ex(context.get(), raw(sealed, nonceSize + tagSize) + written, &written) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, raw(sealed, nonceSize)) == 1;
    return ok ? sealed : QByteArray();
}

QByteArray open(const QByteArray& sealed, const QByteArray& key)
{
    if (sealed.size() < nonceSize + tagSize || key.size() != 32)
        return {};
    QByteArray plain(sealed.size() - nonceSize - tagSize, Qt::Uninitialized);
    // A copy, since the call that sets the tag takes a pointer that isn't const.
    QByteArray tag = sealed.mid(nonceSize, tagSize);
    const auto context = makeContext();
    int written = 0;
    // DecryptUpdate fills plain before anything is verified. Only the final step compares the tag,
    // so plain may leave here only when that succeeds.
    const bool ok =
        EVP_DecryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, raw(key), raw(sealed)) == 1 &&
        EVP_DecryptUpdate(context.get(), raw(plain), &written, raw(sealed, nonceSize + tagSize),
                          int(plain.size())) == 1 &&
        EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, raw(tag)) == 1 &&
        EVP_DecryptFinal_ex(context.get(), raw(plain) + written, &written) == 1;
    return ok ? plain : QByteArray();
}

} // namespace sealing

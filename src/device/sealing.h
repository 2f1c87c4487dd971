#pragma once

#include <QByteArray>

// Authenticated encryption with a key of 32 bytes.
namespace sealing {

QByteArray randomBytes(int count);
QByteArray seal(const QByteArray& plain, const QByteArray& key);
QByteArray open(const QByteArray& sealed,
                const QByteArray& key); // empty when it was changed or the key is another

} // namespace sealing

#include "device/filestores.h"
#include "device/sealing.h"

#include <QDir>
#include <QEventLoop>
#include <QFile>
#include <qt6keychain/keychain.h>

namespace {

constexpr int keySize = 32;
const QString service = QStringLiteral("classroom");
const QString entry = QStringLiteral("store key");

template <class Job>
QKeychain::Error run(Job& job)
{
    QEventLoop loop;
    QObject::connect(&job, &QKeychain::Job::finished, &loop, &QEventLoop::quit);
    job.setAutoDelete(false);
    job.start();
    loop.exec();
    return job.error();
}

QByteArray fromSystem()
{
    QKeychain::ReadPasswordJob read(service);
    read.setKey(entry);
    const auto found = run(read);
    if (found == QKeychain::NoError && read.binaryData().size() == keySize)
        return read.binaryData();
    if (found != QKeychain::EntryNotFound)
        return {};
    QKeychain::WritePasswordJob write(service);
    write.setKey(entry);
    const QByteArray made = sealing::randomBytes(keySize);
    write.setBinaryData(made);
    return run(write) == QKeychain::NoError ? made : QByteArray();
}

} // namespace

QByteArray loadStoreKey(const QString& folder, bool useSystem)
{
    QDir().mkpath(folder);
    QFile file(QDir(folder).filePath(QStringLiteral("key")));
    if (file.open(QIODevice::ReadOnly)) {
        // Made when there was no secret service; what it sealed must stay readable.
        const QByteArray key = file.readAll();
        if (key.size() == keySize)
            return key;
        file.close();
    }
    if (useSystem) {
        const QByteArray key = fromSystem();
        if (!key.isEmpty())
            return key;
    }
    const QByteArray key = sealing::randomBytes(keySize);
    file.remove();
    if (file.open(QIODevice::WriteOnly | QIODevice::NewOnly, QFile::ReadOwner | QFile::WriteOwner))
        file.write(key);
    return key;
}

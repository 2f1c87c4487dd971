/*
 * Finds the key for the secret stores: first in a key file, then in the secret service and, if
 * none was passed, in a new key file. Keychain turns the jobs of QtKeychain into blocking calls,
 * and keyOf() works out through them whether an empty answer means first use or a locked service.
 * Another key can't open what was sealed before, so a service that refuses leads to an empty key
 * and not to a new one.
 */
#include "device/storekey.h"

#include "device/sealing.h"
#include "device/wholefile.h"

#include <QDir>
#include <QEventLoop>
#include <QFile>
#include <qt6keychain/keychain.h>
#ifdef CLASSROOM_HAS_DBUS
#include <QDBusConnectionInterface>
#include <QDBusInterface>
#endif

using namespace Qt::StringLiterals;

namespace {

constexpr int keySize = 32;

class Keychain final : public SecretService
{
public:
    std::optional<QByteArray> read(const QString& entry) override
    {
        QKeychain::ReadPasswordJob job(m_program);
        const auto result = run(job, entry);
        // A missing entry is no refusal and ends as empty data. The lock is looked at after the
        // job, because the job may have had it opened.
        if ((result != QKeychain::NoError && result != QKeychain::EntryNotFound) || isLocked())
            return {};
        return job.binaryData();
    }
    bool write(const QString& entry, const QByteArray& secret) override
    {
        QKeychain::WritePasswordJob job(m_program);
        job.setBinaryData(secret);
        return run(job, entry) == QKeychain::NoError;
    }
    void remove(const QString& entry) override
    {
        QKeychain::DeletePasswordJob job(m_program);
        run(job, entry);
    }

private:
    // Whoever didn't give the password doesn't want to be asked again; it then looks as if nothing was there.
    static bool isLocked()
    {
#ifdef CLASSROOM_HAS_DBUS
        const QDBusInterface passwords(u"org.freedesktop.secrets"_s,
                                       u"/org/freedesktop/secrets/aliases/default"_s,
                                       u"org.freedesktop.Secret.Collection"_s);
        return passwords.isValid() && passwords.property("Locked").toBool();
#else
        return false;
#endif
    }
    static QKeychain::Error run(QKeychain::Job& job, const QString& entry)
    {
        // Other events of this thread are handled while the loop waits, so callers can be
        // re-entered.
        QEventLoop loop;
        QObject::connect(&job, &QKeychain::Job::finished, &loop, &QEventLoop::quit);
        // The job lives on the caller's stack and must not delete itself.
        job.setAutoDelete(false);
        job.setKey(entry);
        job.start();
        loop.exec();
        return job.error();
    }

    const QString m_program = u"classroom"_s;
};

// Nothing from read() is a refusal and gives an empty key. Only an entry that is still empty after
// the trial was stored leads to a new key.
QByteArray keyOf(SecretService& service)
{
    const QString entry = u"store key"_s, trial = u"trial"_s;
    std::optional<QByteArray> key = service.read(entry);
    if (key && key->isEmpty()) {
        // Perhaps it is only locked. A new key would replace the old one as soon as the user unlocks it: ask
        // again once it has taken something else.
        if (!service.write(trial, "1"))
            return {};
        service.remove(trial);
        key = service.read(entry);
    }
    if (key && key->isEmpty()) {
        key = sealing::randomBytes(keySize);
        // A key that wasn't kept must not seal anything: nobody could open it after the next
        // start.
        if (!service.write(entry, *key))
            return {};
    }
    // An entry of another length is left as it is, but not used.
    return key && key->size() == keySize ? *key : QByteArray();
}

} // namespace

std::unique_ptr<SecretService> SecretService::ofDesktop()
{
#ifdef CLASSROOM_HAS_DBUS
    const auto* const bus = QDBusConnection::sessionBus().interface();
    if (!bus)
        return {};
    // Activatable names count too: D-Bus starts such a service at the first call.
    const QStringList names = bus->registeredServiceNames().value() + bus->activatableServiceNames().value();
    const bool isThere = std::any_of(names.begin(), names.end(), [](const QString& name) {
        return name == "org.freedesktop.secrets"_L1 || name.startsWith("org.kde.kwalletd"_L1);
    });
    if (!isThere)
        return {};
#endif
    return std::make_unique<Keychain>();
}

QByteArray loadStoreKey(const QString& folder, SecretService* service)
{
    QDir().mkpath(folder);
    const QString path = QDir(folder).filePath(u"key"_s);
    if (QFile file(path); file.open(QIODevice::ReadOnly)) {
        // Made when there was no secret service; what it sealed must stay readable.
        const QByteArray key = file.readAll();
        // A file of another length is passed over as if it weren't there.
        if (key.size() == keySize)
            return key;
    }
    if (service) {
        // No key file is written when the service refuses. It would be read first from then on and
        // hide the key in the service.
        const QByteArray key = keyOf(*service);
        if (key.isEmpty())
            qWarning("the secret service refuses: what was remembered of sign-ins can't be read this time");
        return key;
    }
    const QByteArray key = sealing::randomBytes(keySize);
    return writeWhole(path, key, forThisUserOnly) ? key : QByteArray();
}

#pragma once

#include <QByteArray>
#include <QString>
#include <memory>
#include <optional>

// Where a desktop keeps its user's passwords.
class SecretService
{
public:
    virtual ~SecretService() = default;
    // Empty when it has no such entry, nothing when it refuses. One that is locked may say either.
    virtual std::optional<QByteArray> read(const QString& entry) = 0;
    virtual bool write(const QString& entry, const QByteArray& secret) = 0;
    virtual void remove(const QString& entry) = 0;

    static std::unique_ptr<SecretService> ofDesktop(); // none where there is no such service
};

// The key of the secret stores, made at first use: from the secret service, or, where there is none, from a
// file that only this user can read. Empty when the service is there and refuses, as one that is locked: what
// it keeps is good again next time. Waits for the user to unlock it.
QByteArray loadStoreKey(const QString& folder, SecretService* service = nullptr);

#pragma once

#include "device/stores.h"

#include <QByteArray>
#include <map>

// Stores in one folder, a file each. Secret ones are encrypted with AES-256-GCM.
class FileStores final : public Stores
{
public:
    // The key has 32 bytes; see loadStoreKey().
    FileStores(const QString& folder, const QByteArray& key);
    ~FileStores() override;

    LocalStore& open(const QString& name) override { return store(name, false); }
    LocalStore& secret(const QString& name) override { return store(name, true); }

private:
    class File;
    LocalStore& store(const QString& name, bool secret);

    QString m_folder;
    QByteArray m_key;
    std::map<std::pair<QString, bool>, std::unique_ptr<File>> m_files;
};

// The key of the secret stores: from the system's secret service, or, where there is none, from a file that
// only this user can read. Made at first use. Waits for the system, so it is called once, before the first
// screen.
QByteArray loadStoreKey(const QString& folder, bool useSystem = true);

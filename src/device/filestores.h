#pragma once

#include "device/stores.h"

#include <QByteArray>
#include <map>

// Stores in one folder, a file each. Secret ones are encrypted with AES-256-GCM; without a key they last as
// long as the program, and those on the disk stay as they are.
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

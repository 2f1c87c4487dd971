#pragma once

#include "device/stores.h"

#include <QByteArray>
#include <QObject>
#include <map>
#include <optional>

// Stores in one folder, a file each. Secret ones are encrypted with AES-256-GCM; without a key they last as
// long as the program, and those on the disk stay as they are.
class FileStores final : public Stores
{
public:
    // The key has 32 bytes; see loadStoreKey(). It is asked for once, when there is a secret to read or
    // write.
    FileStores(const QString& folder, std::function<QByteArray()> loadKey);
    ~FileStores() override;

    LocalStore& open(const QString& name) override { return store(name, false); }
    LocalStore& secret(const QString& name) override { return store(name, true); }

private:
    class File;
    LocalStore& store(const QString& name, bool secret);
    const QByteArray& key();
    void writeSecretsSoon();
    void writeSecrets();

    QString m_folder;
    std::function<QByteArray()> m_loadKey;
    std::optional<QByteArray> m_key;
    bool m_hasSecretsToWrite = false;
    std::map<std::pair<QString, bool>, std::unique_ptr<File>> m_files;
    QObject m_life;
};

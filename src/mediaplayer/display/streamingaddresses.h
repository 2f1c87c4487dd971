#pragma once

#include <QString>
#include <vector>

class Settings;

namespace mediaplayer {

// Films and sounds lie on storages of the web, and the media server has each of them too. This tells under
// which address, from where a file lies.
class StreamingAddresses
{
public:
    explicit StreamingAddresses(const Settings& settings); // with the built-in bases

    // Bases end in "/": "rtmp://media.example/cfx/st/". The class names those of its organisation and
    // operator.
    void setOrganisation(const QString& base) { m_storages[0].base = base; }
    void setOperator(const QString& base) { m_storages[1].base = base; }

    // A file whose host is no known storage is looked for where the one before was.
    QString of(const QString& file);
    static QString streamName(const QString& file); // without a base

private:
    struct Storage
    {
        QString host; // the first part of its name
        QString base;
    };
    std::vector<Storage> m_storages;
    QString m_base; // chosen last
};

} // namespace mediaplayer

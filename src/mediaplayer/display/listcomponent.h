#pragma once

#include "base/asked.h"
#include "base/events.h"
#include "mediaplayer/display/streamingaddresses.h"

#include <QHash>
#include <QStringList>
#include <QtQml/qqmlregistration.h>

namespace mediaplayer {

struct MediaFile
{
    QString fileName; // as people know it
    QString path;     // where it lies
    QString type;     // "MP4", "mp3" …
};
using MediaFiles = QHash<QString, std::vector<MediaFile>>; // by type in small letters
struct MediaList
{
    QStringList types;
    MediaFiles files;
};

// The account's films and sounds, one type at a time, to choose one from.
class ListComponent final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a player has one")
    Q_PROPERTY(QStringList types READ types NOTIFY changed)
    Q_PROPERTY(QString selectedItem READ selectedItem NOTIFY changed)
    Q_PROPERTY(QStringList files READ files NOTIFY changed)
    Q_PROPERTY(QString fileIcon READ fileIcon NOTIFY changed)
    Q_PROPERTY(bool isAsking READ isAsking NOTIFY changed)
    Q_PROPERTY(bool hasFailed READ hasFailed NOTIFY changed)
public:
    explicit ListComponent(const Settings& settings) : m_addresses(settings) {}

    void ask();                                 // the service has been asked
    void hear(std::optional<MediaList> answer); // nothing: it can't be reached
    void setOrgBucket(const QString& base) { m_addresses.setOrganisation(base); }
    void setTavloBucket(const QString& base) { m_addresses.setOperator(base); }

    Q_INVOKABLE void chooseType(const QString& type);
    Q_INVOKABLE void chooseFile(int index);
    Q_INVOKABLE void refresh();
    Q_INVOKABLE void close();

    QStringList types() const { return m_library.answer() ? m_library.answer()->types : QStringList(); }
    bool isAsking() const { return m_library.isAsking(); }
    bool hasFailed() const { return m_library.hasFailed(); }
    const QString& selectedItem() const { return m_type; } // the chosen type
    QStringList files() const;                             // of that type
    QString fileIcon() const;                              // "audio", "video" or "flv"

signals:
    void changed();

private:
    std::vector<MediaFile> shown() const;

    StreamingAddresses m_addresses;
    Asked<MediaList> m_library;
    QString m_type;
};

struct AddPlayLibFile // was chosen
{
    static constexpr auto name = "addPlayLibFile";
    MediaFile file; // as the media server has it
};
struct RefreshMediaLib // the service is to be asked again
{
    static constexpr auto name = "refreshMediaLib";
};
struct CloseMediaLib // the list wants to go
{
    static constexpr auto name = "closeMediaLib";
};

} // namespace mediaplayer

/*
 * Joins one recorded stream to the player that plays it, and gives the view its name, picture and
 * place. setPlace() announces a new place by signal, and time() turns the player's position into a
 * moment of the recording.
 */
#pragma once

#include "recording/voices/audiovideoplayer.h"
#include "recording/voices/xmlparsed.h"

#include <QRectF>

namespace recording {

// Somebody's camera or microphone while it is on.
class StreamTile final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording shows them")
    Q_PROPERTY(QString name READ name CONSTANT)
    Q_PROPERTY(QString userName READ userName CONSTANT)
    Q_PROPERTY(media::Picture* picture READ picture CONSTANT)
    Q_PROPERTY(QRectF place READ place NOTIFY placeChanged)
public:
    StreamTile(const RecordedStream& recorded, Scheduler& scheduler, std::unique_ptr<media::Player> player)
        : stream(recorded), player(scheduler, std::move(player), recorded.kind + recorded.vidName)
    {
        // The parameter hides the member and has been moved from, so this-> is needed.
        this->player.videoDuration = recorded.duration;
    }

    const QString& name() const { return stream.vidName; }
    const QString& userName() const { return stream.userName; }
    media::Picture* picture() const { return player.picture(); }
    QRectF place() const { return m_place; } // in the view
    void setPlace(QRectF place)
    {
        m_place = place;
        emit placeChanged();
    }
    // A stream that began at 60 s, with its player at 5 s, gives 65 s.
    Time time() const { return stream.stTime + player.currentTime(); } // of the recording

    // A reference, so the list that holds the stream must outlive the tile and not be reallocated.
    const RecordedStream& stream;
    AudioVideoPlayer player;

signals:
    void placeChanged();

private:
    QRectF m_place;
};

} // namespace recording

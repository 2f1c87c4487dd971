#pragma once

#include "recording/documents/session.h"

#include <QHash>
#include <QRectF>

namespace recording {

// Which film a class saw over its board, by what the records tell: where it stood and whether it ran.
struct MovieScene
{
    enum Kind { Movies, LiveVideo };
    explicit MovieScene(Kind kind = Movies) : kind(kind) {}

    void begin(const Tab& tab);
    void apply(const EventRecord& record);

    bool isOn() const { return isShown && !name.isEmpty(); }
    Time placeAt(Time now) const { return isPlaying ? place + std::max(now - since, Time(0)) : place; }

    Kind kind;
    QString name; // empty: none
    QString address;
    bool isForeign = false; // a video of a service that recordings can't play
    bool isShown = false;
    bool isPlaying = false;
    Time place{0}, since{0}; // in the film, and in the recording
    QRectF box;              // on the board

private:
    struct Board // of a film that another one has taken the place of
    {
        QString address;
        QRectF box;
        Time place{0};
        bool isShown = true;
    };
    void turnTo(const QString& film, Time time); // or to none
    bool concerns(const QString& recordKind) const;
    bool playsAfter(const EventRecord& record) const;
    void stand(bool playing, double second, Time time);

    QHash<QString, Board> m_others; // by their names
};

struct LiveScene : MovieScene
{
    LiveScene() : MovieScene(LiveVideo) {}
};

} // namespace recording

#pragma once

#include "recording/documents/session.h"

namespace recording {

// What the class's shared media player showed, by what the records tell.
struct MediaScene
{
    void begin(const Tab& tab);
    void apply(const EventRecord& record);

    Time placeAt(Time now) const { return isPlaying ? place + std::max(now - since, Time(0)) : place; }

    QString address; // empty: nothing
    QString type;    // "wp": a file, "yt": a video of the video service
    QString label, subType;
    bool isShown = false;
    bool isPlaying = false;
    bool isMuted = false;
    Time place{0}, since{0}; // in the film, and in the recording
    enum Window { Normal, Maximized, Minimized };
    Window window = Normal;

private:
    void act(const EventRecord& record);
    void stand(bool playing, Time at, Time time);
    void setWindow(const QString& state);
    void clear();

    QString m_ended; // the film that was closed or deleted last
};

} // namespace recording

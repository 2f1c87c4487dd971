#pragma once

#include <QString>

namespace mediaplayer {

// The shared player as one user's client sees it. It travels whole with each change.
struct MediaInfo
{
    QString url;    // of the film that is on
    QString type;   // "wp": a file of the media server, "yt": a video of the video service
    QString action; // "add", "launch", "open", "close" or "end"; others also "afterDel"
    QString state = QStringLiteral("none"); // of the window, and the one before: "max~none"
    QString pos, dim;                       // of the window, as fractions of the classroom: "0.259~0.099"
    QString medAct;                         // "play" or "pause"
    int seek = 0;                           // second last sought
    QString vol = QStringLiteral("20");     // then "m" (muted) or "um"
    QString del = QStringLiteral("N");      // "Y": the film is off the list, "CL": all are
    double time = 0;                        // when the film was added, in the time of the class
    int progress = 0;                       // seconds
    QString label;
    int duration = 0; // seconds
    QString subType;  // "mp4", "mp3" …

    bool isPaused() const { return medAct == u"pause"; }
    bool isOver() const { return action == u"end" || action == u"close"; }
    bool isPlaying() const { return medAct == u"play" && !isOver(); }
    bool isMuted() const { return vol == u"m"; }
    QString windowState() const { return state.section(u'~', 0, 0); } // "none", "max" or "min"
    bool isMaximized() const                                          // now, or when it is taken back
    {
        return windowState() == u"max" || state == u"min~max";
    }
    void takeBack() // a window that was put away
    {
        if (windowState() == u"min")
            state = isMaximized() ? QStringLiteral("max~min") : QStringLiteral("none~min");
    }
};

// One change by one user, as the class keeps it.
struct MediaEntry
{
    int uId = 0;
    MediaInfo info;
    QString changeIn;     // the field that has changed, or "progress"
    double writeTime = 0; // ms, in the time of the class; negative before its start

    // Others may enter what this client knows nothing of, or a film without its address.
    bool isUnderstood() const;
    bool standsAlone() const; // about the window or the sound, whatever film is on

    QString text() const;
    static MediaEntry read(const QString& text); // missing fields are empty
};

} // namespace mediaplayer

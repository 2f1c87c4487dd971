#pragma once

#include <QString>

// What this user sends, in the words of the control record that travels between him and the server.
struct OwnStatus
{
    QString controlType; // "video", "audio" or "writing": what the last change was about
    QString audioControl = QStringLiteral("false"), videoControl = QStringLiteral("false");
    QString audioStatus; // "audioUnMuted", "audioMuted", or empty: never set
    QString videoStatus; // "videoStarted", "videoStopped", or empty: never set

    bool isHeard() const { return !audioStatus.isEmpty() && audioStatus != u"audioMuted"; }
    bool isSeen() const { return !videoStatus.isEmpty() && videoStatus != u"videoStopped"; }
};

// The stream that a change of the control record asks for.
enum class StreamWanted {
    AsItIs,
    WithVideo, // and with the voice, unless it is muted
    VoiceOnly,
    Ended,
    Silent // nothing changes here, but old iPhones have to hear of it
};
StreamWanted streamWanted(const OwnStatus& status, bool hasCamera);

#include "live/publishdecision.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

StreamWanted afterVideoChange(const OwnStatus& status, bool hasCamera)
{
    const bool isStopped = status.videoStatus == "videoStopped"_L1;
    const bool isMuted = status.audioStatus == "audioMuted"_L1;
    if (hasCamera) {
        if (status.isSeen())
            return StreamWanted::WithVideo;
        if (!isStopped)
            return StreamWanted::AsItIs;
        return status.isHeard() ? StreamWanted::VoiceOnly
               : isMuted        ? StreamWanted::Silent
                                : StreamWanted::AsItIs;
    }
    if (status.isHeard())
        return StreamWanted::VoiceOnly;
    return isMuted && !isStopped ? StreamWanted::WithVideo : StreamWanted::AsItIs;
}

StreamWanted streamWanted(const OwnStatus& status, bool hasCamera)
{
    if (status.controlType == "video"_L1)
        return afterVideoChange(status, hasCamera);
    if (status.controlType != "audio"_L1 || status.audioStatus.isEmpty())
        return StreamWanted::AsItIs;
    return status.isHeard() ? StreamWanted::VoiceOnly : StreamWanted::Ended;
}

} // namespace

OwnStatus ownStatusIn(const Record& control)
{
    return {.controlType = control.text(u"controlType"),
            .audioControl = control.text(u"audioControl"),
            .videoControl = control.text(u"videoControl"),
            .audioStatus = control.text(u"audioStatus"),
            .videoStatus = control.text(u"videoStatus")};
}

MediaWanted mediaWanted(const MediaFacts& facts)
{
    if (!facts.mayVideo && !facts.mayAudio)
        return {.stream = StreamWanted::Ended};
    const OwnStatus& status = facts.status;
    MediaWanted wanted{.stream = streamWanted(status, facts.hasCamera),
                       .camera = facts.mayVideo && facts.hasCamera && status.isSeen() &&
                                 status.controlType != "audio"_L1,
                       .microphone = facts.hasMicrophone && status.isHeard()};
    wanted.consent = std::max(wanted.camera ? facts.camera : Consent::Given,
                              wanted.microphone ? facts.microphone : Consent::Given);
    return wanted;
}

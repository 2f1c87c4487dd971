#include "live/publishdecision.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

StreamWanted afterVideoChange(const ControlRecord& status, bool hasCamera)
{
    const bool isStopped = status.state(Medium::Picture) == ControlRecord::Off;
    const bool isMuted = status.state(Medium::Voice) == ControlRecord::Off;
    const bool isHeard = status.sends(Medium::Voice);
    if (hasCamera) {
        if (status.sends(Medium::Picture))
            return StreamWanted::WithVideo;
        if (!isStopped)
            return StreamWanted::AsItIs;
        return isHeard ? StreamWanted::VoiceOnly : isMuted ? StreamWanted::Silent : StreamWanted::AsItIs;
    }
    if (isHeard)
        return StreamWanted::VoiceOnly;
    return isMuted && !isStopped ? StreamWanted::WithVideo : StreamWanted::AsItIs;
}

StreamWanted streamWanted(const ControlRecord& status, bool hasCamera)
{
    if (status.isAbout(Medium::Picture))
        return afterVideoChange(status, hasCamera);
    if (!status.isAbout(Medium::Voice) || status.state(Medium::Voice) == ControlRecord::Never)
        return StreamWanted::AsItIs;
    return status.sends(Medium::Voice) ? StreamWanted::VoiceOnly : StreamWanted::Ended;
}

} // namespace

MediaWanted mediaWanted(const MediaFacts& facts)
{
    if (!facts.mayVideo && !facts.mayAudio)
        return {.stream = StreamWanted::Ended};
    const ControlRecord& status = facts.status;
    MediaWanted wanted{.stream = streamWanted(status, facts.hasCamera),
                       .camera = facts.mayVideo && facts.hasCamera && status.sends(Medium::Picture) &&
                                 !status.isAbout(Medium::Voice),
                       .microphone = facts.hasMicrophone && status.sends(Medium::Voice)};
    wanted.consent = std::max(wanted.camera ? facts.camera : Consent::Given,
                              wanted.microphone ? facts.microphone : Consent::Given);
    return wanted;
}

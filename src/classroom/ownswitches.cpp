#include "classroom/ownswitches.h"

using namespace Qt::StringLiterals;

namespace {

ControlNews handedOver(const ControlChange& change, const OwnSwitches& before)
{
    if (change.type == "writing"_L1 && !change.isPresenter)
        return {change.mayWrite ? u"DVWritingControls"_s : u"DVNoWritingControls"_s};
    const bool isVideo = change.type == "video"_L1;
    if (!isVideo && change.type != "audio"_L1)
        return {};
    if (change.control.text(isVideo ? u"videoControl" : u"audioControl") == "true"_L1)
        return {{}, isVideo ? !before.video.enabled : !before.audio.selected};
    if (isVideo)
        return {before.video.enabled ? u"DVNoVideoControls"_s : QString()};
    return {before.audio.enabled ? u"DVNoAudioControls"_s : QString()};
}

// The camera has the last word: it starts with sound, and whoever was muted has to know that.
QString switchedHimself(const Record& control, const OwnSwitches& before)
{
    const QString audio = control.text(u"audioStatus"), video = control.text(u"videoStatus");
    if (control.flag(u"isVideoStatusSet")) {
        if (video == "videoStopped"_L1)
            return u"DVVideoOff"_s;
        if (video == "videoStarted"_L1)
            return before.audio.selected && audio == "audioUnMuted"_L1 ? u"cameraAndMicrophoneOn"_s
                                                                       : u"DVVideoOn"_s;
    }
    if (control.flag(u"isAudioStatusSet")) {
        if (audio == "audioMuted"_L1)
            return u"DVAudioOff"_s;
        if (audio == "audioUnMuted"_L1)
            return u"DVAudioOn"_s;
    }
    return {};
}

} // namespace

OwnSwitches switchesOf(const Record& control, bool isPresenter)
{
    const auto follow = [&](QStringView right, QStringView status, QLatin1StringView on) {
        const bool has = isPresenter || control.text(right) == "true"_L1;
        return BarControl{has, has, has && control.text(status) != on};
    };
    return {follow(u"audioControl", u"audioStatus", "audioUnMuted"_L1),
            follow(u"videoControl", u"videoStatus", "videoStarted"_L1)};
}

ControlNews newsOf(const ControlChange& change, const OwnSwitches& before)
{
    if (!change.control.flag(u"isAudioStatusSet") && !change.control.flag(u"isVideoStatusSet"))
        return handedOver(change, before);
    return {change.isRecordingNews ? QString() : switchedHimself(change.control, before)};
}

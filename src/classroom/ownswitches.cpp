#include "classroom/ownswitches.h"

using namespace Qt::StringLiterals;

namespace {

ControlNews handedOver(const ControlChange& change, const OwnSwitches& before)
{
    const auto medium = ControlRecord::mediumOf(change.type);
    if (medium == Medium::Writing && !change.isPresenter)
        return {change.mayWrite ? u"DVWritingControls"_s : u"DVNoWritingControls"_s};
    if (!medium || medium == Medium::Writing)
        return {};
    const bool isVideo = medium == Medium::Picture;
    if (change.control.may(*medium))
        return {{}, isVideo ? !before.video.enabled : !before.audio.selected};
    if (isVideo)
        return {before.video.enabled ? u"DVNoVideoControls"_s : QString()};
    return {before.audio.enabled ? u"DVNoAudioControls"_s : QString()};
}

// Whoever was muted has to know that his camera has started with sound.
QString switchedHimself(const ControlRecord& control, const OwnSwitches& before)
{
    const Medium medium = *control.switched();
    const auto state = control.state(medium);
    const bool isOn = state == ControlRecord::On;
    if (state == ControlRecord::Never)
        return {};
    if (medium == Medium::Voice)
        return isOn ? u"DVAudioOn"_s : u"DVAudioOff"_s;
    if (!isOn)
        return u"DVVideoOff"_s;
    return before.audio.selected && control.sends(Medium::Voice) ? u"cameraAndMicrophoneOn"_s
                                                                 : u"DVVideoOn"_s;
}

} // namespace

OwnSwitches switchesOf(const ControlRecord& control, bool isPresenter)
{
    const auto follow = [&](Medium medium) {
        const bool has = isPresenter || control.may(medium);
        return BarControl{has, has, has && !control.sends(medium)};
    };
    return {follow(Medium::Voice), follow(Medium::Picture)};
}

ControlNews newsOf(const ControlChange& change, const OwnSwitches& before)
{
    if (!change.control.switched())
        return handedOver(change, before);
    return {change.isRecordingNews ? QString() : switchedHimself(change.control, before)};
}

#include "classroom/ownstream.h"

#include "base/numbers.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/usagelog.h"
#include "shell/globalinfo.h"
#include "shell/userinformation.h"

using namespace Qt::StringLiterals;

namespace {
constexpr auto untilNextTry = 2s; // with a server that would not record the stream
}

OwnStream::OwnStream(const SessionServices& services, ControlsLayer& controls, IPublisher& publisher)
    : m_services(services), m_controls(controls), m_publisher(publisher)
{
    publisher.on<PublishSuccessfully>(m_life, [this] { publishedSuccessfully(); });
    publisher.on<NoAccessOnVideo>(m_life, [this] { noAccessOnVideo(); });
    controls.on<session::ControlTakeBack>(m_life, [this] { m_again.cancel(); });
    controls.on<session::BlockedByPresenter>(m_life, [this] { m_again.cancel(); });
}

void OwnStream::publishedSuccessfully()
{
    m_again.cancel();
    const ControlRecord& control = m_controls.audioVideoGlobalObj;
    const bool isVideo = control.isAbout(Medium::Picture), isAudio = control.isAbout(Medium::Voice);
    if (const auto camera = isVideo ? m_publisher.camera() : std::nullopt)
        describe(*camera);
    if (const auto microphone = isVideo || isAudio ? m_publisher.microphone() : std::nullopt) {
        if (isAudio)
            m_controls.log(3610, {microphone->name, microphone->codec, numberText(microphone->rate),
                                  numberText(microphone->gain), numberText(microphone->encodeQuality)});
        if (!m_controls.getIsBwCode())
            m_publisher.setEncodeQuality(m_services.info.getMicEncodeQuality());
        describe(*microphone);
    }
    m_controls.SuccessfullyPublishStream(control);
}

void OwnStream::describe(const CameraInUse& camera) const
{
    m_services.user.userInformationObj.set(u"userVideoDevice", camera.name);
    m_services.info.debug(
        u"Camera %1: %2 x %3, %4 frames/s, %5 bytes/s (%6 kbit/s), quality %7"_s.arg(camera.name)
            .arg(camera.width)
            .arg(camera.height)
            .arg(camera.fps)
            .arg(camera.bandwidth)
            .arg(camera.bandwidth / 128)
            .arg(camera.quality));
}

void OwnStream::describe(const MicrophoneInUse& microphone) const
{
    m_services.user.userInformationObj.set(u"userAudioDevice", microphone.name);
    m_services.info.debug(
        u"Microphone %1: encode quality %2, gain %3, %4 at %5 kHz, silence level %6"_s.arg(microphone.name)
            .arg(microphone.encodeQuality)
            .arg(microphone.gain)
            .arg(microphone.codec)
            .arg(microphone.rate)
            .arg(microphone.silenceLevel));
}

void OwnStream::noAccessOnVideo()
{
    const ControlRecord& control = m_controls.audioVideoGlobalObj;
    const auto flag = [](bool on) { return on ? u"1"_s : u"0"_s; };
    m_controls.writeLogs(usageLine(u"cp"_s, u"1"_s,
                                   {flag(control.sends(Medium::Picture)), flag(control.sends(Medium::Voice)),
                                    numberText(m_controls.bwInUse)}),
                         true);
    m_again = m_services.platform.scheduler.after(
        untilNextTry, [this] { m_controls.UserControlUFC(m_controls.audioVideoGlobalObj); });
}

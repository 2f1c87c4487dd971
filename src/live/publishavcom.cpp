#include "live/publishavcom.h"

#include "live/owndevices.h"
#include "media/standins.h"
#include "session/attendeecontrolacceptor.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

publishAVCom::publishAVCom(const WindowContext& context, media::Engine& engine,
                           std::shared_ptr<OwnDevices> devices)
    : m_services(context.services), m_controls(context.controls), m_devices(std::move(devices)),
      m_streams(m_services.info, engine),
      m_quality({m_services, m_controls, context.streaming, *m_devices, m_status}),
      m_watch(m_controls, *m_devices),
      m_reports({m_services, m_controls, *m_devices, m_quality, m_streams, m_status})
{
    m_controls.on<session::ControlGiven>(m_life, [this] { m_services.info.isStrmRepublished = true; });
    m_controls.on<session::AvSync>(m_life, [this] { syncSettingsHandler(); });
    m_controls.on<session::ControlTakeBack>(m_life, [this] { controlLost(); });
    m_controls.on<session::BlockedByPresenter>(m_life, [this] { controlLost(); });
    m_controls.on<session::ClassOvered>(m_life, [this] { stopSending(); });
    m_controls.on<session::RecordingStatusChange>(m_life, [this] { recordingStatusChanged(); });
    m_controls.on<session::EachSecond>(m_life, [this] { lookAtStalled(); });
    const auto agree = [this](bool camera) {
        if (camera)
            m_cameraConsent = Consent::Given;
        m_microphoneConsent = Consent::Given;
        m_isAsking = false;
    };
    m_controls.acceptor().on<AttendeeAllowVideoControl>(m_life, [agree] { agree(true); });
    m_controls.acceptor().on<AttendeeAllowAudioControl>(m_life, [agree] { agree(false); });
    m_controls.acceptor().on<AttendeeDenyControl>(m_life, [this] { refused(); });
    m_streams.onStatus = [this](const QString& code) { heardOfStream(code); };
    m_quality.onNewStreamNeeded = [this] {
        m_watch.restart();
        republishVideo();
    };
    m_watch.onHangs = [this] { reopenCamera(); };
    m_devices->onCameraFails = [this](media::DeviceState state) { deviceFails(true, state); };
    m_devices->onMicrophoneFails = [this](media::DeviceState state) { deviceFails(false, state); };
}

publishAVCom::~publishAVCom() { stopSending(); }

bool publishAVCom::hasDevices() const
{
    m_devices->look(); // one may have been plugged in meanwhile
    return m_devices->hasCamera() || m_devices->hasMicrophone();
}

// The painted camera and the speaking clock of a practice class show nobody: they run without a question.
MediaFacts publishAVCom::facts() const
{
    const GlobalInfo& info = m_services.info;
    const auto given = [](Consent consent, const QString& device) {
        return consent == Consent::NotAsked && media::StandIns::pretends(device) ? Consent::Given : consent;
    };
    return {.status = m_status,
            .mayVideo = info.HasVideoControl,
            .mayAudio = info.HasAudioControl,
            .hasCamera = m_devices->hasCamera(),
            .hasMicrophone = m_devices->hasMicrophone(),
            .camera = given(m_cameraConsent, info.getVideoDeviceName()),
            .microphone = given(m_microphoneConsent, info.getAudioDeviceName())};
}

// Devices run only for what holds now: the server may have taken the controls back while nobody could tell.
void publishAVCom::settle()
{
    const MediaWanted wanted = mediaWanted(facts());
    if (!wanted.camera)
        letGoOfCamera();
    if (!wanted.microphone)
        letGoOfMicrophone();
    if (!m_services.info.HasVideoControl && !m_services.info.HasAudioControl)
        forgetControls();
}

// What the user has switched while the connection was going has not reached the server.
void publishAVCom::classBegan()
{
    settle();
    ControlRecord& control = m_controls.audioVideoGlobalObj;
    bool isNews = false;
    for (const Medium medium : ControlRecord::media()) {
        const auto own = m_status.state(medium);
        if (own == ControlRecord::Never || control.state(medium) == own)
            continue;
        control.turn(medium, own);
        isNews = true;
    }
    if (isNews)
        m_controls.UserAudioVideoStatus(control);
}

void publishAVCom::syncSettingsHandler()
{
    const ControlRecord& control = m_controls.audioVideoGlobalObj;
    const ControlRecord before = std::exchange(m_status, control);
    m_lastSwitch.reset(); // this is the answer to it; whatever asks for a new stream later is no switch
    m_streamName = control.streamName();
    m_devices->look();

    // The server has heard what the user switched off, so whoever wants it on again has to ask him.
    if (!m_status.sends(Medium::Picture) && m_cameraConsent == Consent::Withdrawn)
        m_cameraConsent = Consent::NotAsked;
    if (!m_status.sends(Medium::Voice) && m_microphoneConsent == Consent::Withdrawn)
        m_microphoneConsent = Consent::NotAsked;

    const MediaWanted wanted = mediaWanted(facts());
    if (wanted.stream == StreamWanted::AsItIs)
        return;
    if (wanted.consent == Consent::NotAsked)
        return ask();
    if (wanted.consent == Consent::Withdrawn) { // the answer to his last tap is still to come
        m_status = before;
        writeControlRecord();
        return;
    }
    follow(wanted.stream);
    settle();
    admitWhatIsMissing(wanted);
}

// The server has given something that nobody asked this user about: a presenter's class begins with his
// picture, and some clients give controls without an offer. His answer is a request of his own.
void publishAVCom::ask()
{
    m_isAsking = true;
    ControlRecord request = m_controls.audioVideoGlobalObj;
    const bool isPicture = m_status.isAbout(Medium::Picture);
    request.ask();
    m_controls.acceptor().open(
        isPicture ? AttendeeControlAcceptor::HasNoControl : AttendeeControlAcceptor::HasGotAudio, request);
}

void publishAVCom::refused()
{
    if (!std::exchange(m_isAsking, false))
        return;
    m_status.turn(Medium::Voice, ControlRecord::Off);
    if (m_status.isAbout(Medium::Picture))
        m_status.turn(Medium::Picture, ControlRecord::Off);
    tellServer(Medium::Picture);
}

void publishAVCom::follow(StreamWanted wanted)
{
    switch (wanted) {
    case StreamWanted::WithVideo:
        publishVideo();
        break;
    case StreamWanted::VoiceOnly:
        publishAudio();
        break;
    case StreamWanted::Ended:
        if (m_streams.isOpen()) {
            stopSending();
            tellOldPhone();
        }
        break;
    case StreamWanted::Silent:
        tellOldPhone();
        break;
    case StreamWanted::AsItIs:
        break;
    }
}

// Nobody waits for a picture or a voice that never comes, and the switches tell the truth. All else in the
// record is the server's: it also says whether the user has switched something or was given it.
void publishAVCom::admitWhatIsMissing(const MediaWanted& wanted)
{
    ControlRecord& control = m_controls.audioVideoGlobalObj;
    if (m_status.sends(Medium::Picture) && !m_devices->camera()) {
        m_status.turn(Medium::Picture, ControlRecord::Off);
        control.turn(Medium::Picture, ControlRecord::Off);
        if (wanted.camera)
            tellOfFault(true, media::DeviceState::Denied);
    }
    if (m_status.sends(Medium::Voice) && !m_devices->microphone()) {
        m_status.turn(Medium::Voice, ControlRecord::Off);
        control.turn(Medium::Voice, ControlRecord::Off);
        if (wanted.microphone)
            tellOfFault(false, media::DeviceState::Denied);
    }
}

void publishAVCom::publishVideo()
{
    if (!m_quality.isBlockEvent)
        m_quality.checkVideoBandwidth();
    closeAllStreams();
    m_streams.publish(m_streamName, m_devices->openCamera(),
                      m_status.sends(Medium::Voice) ? m_devices->openMicrophone() : nullptr);
    if (m_devices->hasMicrophone() && !m_services.info.getIsMicDenied())
        tellOldPhone();
}

void publishAVCom::publishAudio()
{
    m_quality.checkAudioBandwidth();
    const bool hadStream = m_streams.isOpen();
    closeAllStreams();
    m_devices->closeCamera();
    if (hadStream)
        tellOldPhone();
    if (m_devices->hasMicrophone())
        m_streams.publish(m_streamName, nullptr,
                          m_status.sends(Medium::Voice) ? m_devices->openMicrophone() : nullptr);
    if (m_controls.audioVideoGlobalObj.goesToPeers())
        m_streams.publishToPeers(m_streamName, m_devices->microphone());
}

void publishAVCom::heardOfStream(const QString& code)
{
    if (code == "NetStream.Record.Start"_L1) {
        writeControlRecord();
        raise<PublishSuccessfully>();
    } else if (code == "NetStream.Record.NoAccess"_L1) {
        raise<NoAccessOnVideo>();
    }
}

void publishAVCom::connectionLost()
{
    m_quality.isBlockEvent = false;
    m_isAsking = false; // nobody waits for the answer any more
    closeAllStreams();
}

void publishAVCom::stopSending()
{
    closeAllStreams();
    m_devices->closeCamera();
    m_devices->closeMicrophone();
}

void publishAVCom::playPauseAudio()
{
    m_devices->look();
    if (m_status.sends(Medium::Voice) || m_devices->microphone()) {
        letGoOfMicrophone();
        m_microphoneConsent = Consent::Withdrawn;
        m_status.turn(Medium::Voice, ControlRecord::Off);
    } else if (!m_devices->hasMicrophone()) {
        m_services.alert.show(m_services.texts.text(u"noMicrophone"_s));
        return;
    } else {
        m_microphoneConsent = Consent::Given;
        m_status.turn(Medium::Voice, ControlRecord::On);
        const Medium medium = m_status.sends(Medium::Picture) ? Medium::Picture : Medium::Voice;
        m_status.setAbout(medium);
        m_status.give(medium);
    }
    tellServer(Medium::Voice);
}

void publishAVCom::playPauseVideo()
{
    m_devices->look();
    if (m_status.sends(Medium::Picture) || m_devices->camera()) {
        letGoOfCamera();
        m_cameraConsent = Consent::Withdrawn;
        m_quality.isBlockEvent = false;
        // Also while no stream is up, or the server would start it.
        m_status.turn(Medium::Picture, ControlRecord::Off);
    } else if (m_devices->hasCamera()) {
        m_cameraConsent = m_microphoneConsent = Consent::Given;
        m_isHangToldOf = false;
        for (const Medium medium : ControlRecord::with(Medium::Picture))
            m_status.turn(medium, ControlRecord::On);
        m_status.setAbout(Medium::Picture);
        m_status.give(Medium::Picture);
    } else {
        m_services.alert.show(m_services.texts.text(u"noCamera"_s));
        return;
    }
    m_watch.restart();
    tellServer(Medium::Picture);
}

void publishAVCom::reopenCamera()
{
    letGoOfCamera();
    media::Camera* const camera = m_devices->openCamera();
    if (!camera)
        deviceFails(true, media::DeviceState::Gone);
    else
        m_streams.attachCamera(camera);
}

void publishAVCom::letGoOfCamera()
{
    m_streams.attachCamera(nullptr);
    m_devices->closeCamera();
}

void publishAVCom::letGoOfMicrophone()
{
    m_streams.attachMicrophone(nullptr);
    m_devices->closeMicrophone();
}

void publishAVCom::tellServer(Medium used)
{
    m_lastSwitch = used;
    writeControlRecord();
    const ControlRecord control = m_controls.audioVideoGlobalObj;
    m_controls.log(used == Medium::Voice ? 3766 : 3767,
                   {control.stateText(Medium::Voice), control.stateText(Medium::Picture), control.type()});
    m_controls.UserAudioVideoStatus(control);
    m_controls.UserControlUFC(control);
}

void publishAVCom::writeControlRecord() const
{
    const GlobalInfo& info = m_services.info;
    ControlRecord& control = m_controls.audioVideoGlobalObj;
    control.takeStatus(m_status);
    control.ask();
    control.setUser(info.UserID);
    control.setStreamName(m_streamName);
    control.setSwitched(m_lastSwitch);
    control.setPadViewers(true);
    control.setDevices({.camera = info.VideoIndex(),
                        .microphone = info.AudioIndex(),
                        .cameraName = info.getVideoDeviceName(),
                        .microphoneName = info.getAudioDeviceName()});
}

void publishAVCom::forgetControls()
{
    stopSending();
    m_status = {};
    m_cameraConsent = m_microphoneConsent = Consent::NotAsked;
    m_isAsking = false;
}

void publishAVCom::controlLost()
{
    forgetControls();
    tellOldPhone();
    m_services.info.isStrmRepublished = false;
    if (!m_controls.audioVideoGlobalObj.isEmpty())
        m_controls.UnpublishSuccessful(m_controls.audioVideoGlobalObj);
}

// A recording needs streams that begin with it.
void publishAVCom::recordingStatusChanged()
{
    ControlRecord control = m_controls.audioVideoGlobalObj;
    if (control.isEmpty())
        return;
    closeAllStreams();
    const auto medium = control.may(Medium::Picture) ? Medium::Picture
                        : control.may(Medium::Voice) ? Medium::Voice
                                                     : control.about();
    if (!medium || medium == Medium::Writing)
        return;
    control.ask(*medium);
    m_controls.UserControlUFC(control);
}

// Others take the size of a picture from its stream's beginning.
void publishAVCom::republishVideo()
{
    ControlRecord control = m_controls.audioVideoGlobalObj;
    if (!control.may(Medium::Picture) || !control.sends(Medium::Picture) || m_services.info.isStrmRepublished)
        return;
    closeAllStreams();
    control.ask(Medium::Picture);
    control.setUser(m_services.info.UserID);
    m_controls.UserControlUFC(control);
}

// The class learns that there is nothing to see or hear, and the user why.
void publishAVCom::deviceFails(bool isCamera, media::DeviceState state)
{
    if (state == media::DeviceState::Stalled && isCamera && std::exchange(m_isHangToldOf, true))
        return; // it has been opened anew, and hangs again
    if (state != media::DeviceState::Stalled) {
        if (isCamera && m_status.sends(Medium::Picture))
            playPauseVideo();
        else if (!isCamera && m_status.sends(Medium::Voice))
            playPauseAudio();
    }
    tellOfFault(isCamera, state);
}

void publishAVCom::tellOfFault(bool isCamera, media::DeviceState state)
{
    const QString device = isCamera ? u"camera"_s : u"microphone"_s;
    const QString what = state == media::DeviceState::Denied ? u"Denied"_s
                         : state == media::DeviceState::Gone ? u"Gone"_s
                                                             : u"Stalled"_s;
    m_stalled.reset(state == media::DeviceState::Stalled ? new QObject : nullptr);
    m_isCameraStalled = isCamera;
    m_services.alert.show(m_services.texts.text(device + what), {}, {}, m_stalled.get());
}

// What was said of it lies over the class, and goes once it is no longer true. A camera may have been opened
// anew meanwhile, so only its pictures tell.
void publishAVCom::lookAtStalled()
{
    const auto* const camera = m_devices->camera();
    const auto* const microphone = m_devices->microphone();
    if (m_isCameraStalled ? !camera || camera->currentFramesPerSecond() > 0
                          : !microphone || microphone->state() != media::DeviceState::Stalled)
        m_stalled.reset();
}

// Some older phones hear nobody any more once their own stream changes, so all streams are asked for anew.
void publishAVCom::tellOldPhone() const
{
    if (m_services.platform.device.osDescription().contains("iPhone OS 8"_L1))
        raise<StopAllStreams>();
}

std::optional<CameraInUse> publishAVCom::camera() const
{
    if (!m_devices->camera())
        return std::nullopt;
    const media::CameraMode& mode = m_devices->cameraMode();
    return CameraInUse{m_devices->camera()->name(),  mode.size.width(),      mode.size.height(),
                       double(mode.framesPerSecond), double(mode.bandwidth), double(mode.quality)};
}

std::optional<MicrophoneInUse> publishAVCom::microphone() const
{
    if (!m_devices->microphone())
        return std::nullopt;
    const GlobalInfo& info = m_services.info;
    return MicrophoneInUse{m_devices->microphone()->name(), info.getMicCodec(), double(info.getMicRate()),
                           double(info.getMicGain()), double(info.getMicEncodeQuality())};
}

void publishAVCom::setEncodeQuality(int quality) { m_devices->setEncodeQuality(quality); }

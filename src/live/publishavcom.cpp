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

// Those of a practice class, which only pretend, needn't ask.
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
    Record control = m_controls.audioVideoGlobalObj;
    bool isNews = false;
    for (const auto& [field, own] :
         {std::pair(u"audioStatus", m_status.audioStatus), {u"videoStatus", m_status.videoStatus}}) {
        if (own.isEmpty() || control.text(field) == own)
            continue;
        control.set(field, own);
        isNews = true;
    }
    if (isNews)
        m_controls.UserAudioVideoStatus(control);
}

void publishAVCom::syncSettingsHandler()
{
    const Record& control = m_controls.audioVideoGlobalObj;
    const OwnStatus before = std::exchange(m_status, ownStatusIn(control));
    m_lastSwitch.reset(); // this is the answer to it; whatever asks for a new stream later is no switch
    m_streamName = control.text(u"streamName");
    m_devices->look();

    // The server has heard what the user switched off, so whoever wants it on again has to ask him.
    if (!m_status.isSeen() && m_cameraConsent == Consent::Withdrawn)
        m_cameraConsent = Consent::NotAsked;
    if (!m_status.isHeard() && m_microphoneConsent == Consent::Withdrawn)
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
    Record request = m_controls.audioVideoGlobalObj.copy();
    request.set(u"isTransferControl", "true");
    m_controls.acceptor().open(m_status.controlType == "video"_L1 ? AttendeeControlAcceptor::HasNoControl
                                                                  : AttendeeControlAcceptor::HasGotAudio,
                               request);
}

void publishAVCom::refused()
{
    if (!std::exchange(m_isAsking, false))
        return;
    m_status.audioStatus = u"audioMuted"_s;
    if (m_status.controlType == "video"_L1)
        m_status.videoStatus = u"videoStopped"_s;
    tellServer(Switch::Video);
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
    Record control = m_controls.audioVideoGlobalObj;
    if (m_status.isSeen() && !m_devices->camera()) {
        m_status.videoStatus = u"videoStopped"_s;
        control.set(u"videoStatus", m_status.videoStatus);
        if (wanted.camera)
            tellOfFault(true, media::DeviceState::Denied);
    }
    if (m_status.isHeard() && !m_devices->microphone()) {
        m_status.audioStatus = u"audioMuted"_s;
        control.set(u"audioStatus", m_status.audioStatus);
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
                      m_status.isHeard() ? m_devices->openMicrophone() : nullptr);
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
        m_streams.publish(m_streamName, nullptr, m_status.isHeard() ? m_devices->openMicrophone() : nullptr);
    if (m_controls.audioVideoGlobalObj.text(u"p2pStatus") == "true"_L1)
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
    if (m_status.audioStatus == "audioUnMuted"_L1 || m_devices->microphone()) {
        letGoOfMicrophone();
        m_microphoneConsent = Consent::Withdrawn;
        m_status.audioStatus = u"audioMuted"_s;
    } else if (!m_devices->hasMicrophone()) {
        m_services.alert.show(m_services.texts.text(u"noMicrophone"_s));
        return;
    } else {
        m_microphoneConsent = Consent::Given;
        m_status.audioStatus = u"audioUnMuted"_s;
        const bool withVideo = m_status.videoStatus == "videoStarted"_L1;
        m_status.controlType = withVideo ? u"video"_s : u"audio"_s;
        (withVideo ? m_status.videoControl : m_status.audioControl) = u"true"_s;
    }
    tellServer(Switch::Audio);
}

void publishAVCom::playPauseVideo()
{
    m_devices->look();
    if (m_status.videoStatus == "videoStarted"_L1 || m_devices->camera()) {
        letGoOfCamera();
        m_cameraConsent = Consent::Withdrawn;
        m_quality.isBlockEvent = false;
        m_status.videoStatus = u"videoStopped"_s; // also while no stream is up, or the server would start it
    } else if (m_devices->hasCamera()) {
        m_cameraConsent = m_microphoneConsent = Consent::Given;
        m_isHangToldOf = false;
        m_status.videoStatus = u"videoStarted"_s;
        m_status.audioStatus = u"audioUnMuted"_s; // a picture starts with its sound
        m_status.controlType = u"video"_s;
        m_status.videoControl = u"true"_s;
    } else {
        m_services.alert.show(m_services.texts.text(u"noCamera"_s));
        return;
    }
    m_watch.restart();
    tellServer(Switch::Video);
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

void publishAVCom::tellServer(Switch used)
{
    m_lastSwitch = used;
    writeControlRecord();
    const Record control = m_controls.audioVideoGlobalObj;
    m_controls.log(used == Switch::Audio ? 3766 : 3767,
                   {m_status.audioStatus, m_status.videoStatus, control.text(u"controlType")});
    m_controls.UserAudioVideoStatus(control);
    m_controls.UserControlUFC(control);
}

void publishAVCom::writeControlRecord() const
{
    const GlobalInfo& info = m_services.info;
    const std::pair<QStringView, Value> fields[] = {
        {u"isTransferControl", u"true"_s},
        {u"clientID", info.UserID},
        {u"controlType", m_status.controlType},
        {u"videoControl", m_status.videoControl},
        {u"audioControl", m_status.audioControl},
        {u"audioStatus", m_status.audioStatus},
        {u"videoStatus", m_status.videoStatus},
        {u"streamName", m_streamName},
        {u"isAudioStatusSet", m_lastSwitch == Switch::Audio},
        {u"isVideoStatusSet", m_lastSwitch == Switch::Video},
        {u"isIPadUserExist", u"true"_s},
        {u"audioDeviceIndex", info.AudioIndex()},
        {u"videoDeviceIndex", info.VideoIndex()},
        {u"audioDeviceName", info.getAudioDeviceName()},
        {u"videoDeviceName", info.getVideoDeviceName()},
    };
    for (const auto& [field, value] : fields)
        m_controls.audioVideoGlobalObj.set(field, value);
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
    Record control = m_controls.audioVideoGlobalObj;
    if (control.isEmpty())
        return;
    closeAllStreams();
    if (control.text(u"videoControl") == "true"_L1)
        control.set(u"controlType", "video");
    else if (control.text(u"audioControl") == "true"_L1)
        control.set(u"controlType", "audio");
    const QString type = control.text(u"controlType");
    if (type != "video"_L1 && type != "audio"_L1)
        return;
    control.set(u"isTransferControl", "true");
    m_controls.UserControlUFC(control);
}

// Others take the size of a picture from its stream's beginning.
void publishAVCom::republishVideo()
{
    Record control = m_controls.audioVideoGlobalObj;
    if (control.text(u"videoControl") != "true"_L1 || control.text(u"videoStatus") != "videoStarted"_L1 ||
        m_services.info.isStrmRepublished)
        return;
    closeAllStreams();
    control.set(u"isTransferControl", "true");
    control.set(u"controlType", "video");
    control.set(u"clientID", m_services.info.UserID);
    m_controls.UserControlUFC(control);
}

// The class learns that there is nothing to see or hear, and the user why.
void publishAVCom::deviceFails(bool isCamera, media::DeviceState state)
{
    if (state == media::DeviceState::Stalled && isCamera && std::exchange(m_isHangToldOf, true))
        return; // it has been opened anew, and hangs again
    if (state != media::DeviceState::Stalled) {
        if (isCamera && m_status.isSeen())
            playPauseVideo();
        else if (!isCamera && m_status.isHeard())
            playPauseAudio();
    }
    tellOfFault(isCamera, state);
}

void publishAVCom::tellOfFault(bool isCamera, media::DeviceState state) const
{
    const QString device = isCamera ? u"camera"_s : u"microphone"_s;
    const QString what = state == media::DeviceState::Denied ? u"Denied"_s
                         : state == media::DeviceState::Gone ? u"Gone"_s
                                                             : u"Stalled"_s;
    m_services.alert.show(m_services.texts.text(device + what));
}

// These hear nobody any more when a stream changes, so all streams are asked for anew.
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

#include "live/owndevices.h"

#include "session/services.h"
#include "shell/globalinfo.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// Of several cameras the second one is meant: the first is the one that the machine came with. One that looks
// at the room, or shows what a program paints, is meant only where there is no other.
int chosen(const QStringList& names)
{
    static const QRegularExpression other(u"(^|[\\W_])(rear|back|virtual|dummy)([\\W_]|$)"_s,
                                          QRegularExpression::CaseInsensitiveOption);
    QStringList meant = names;
    meant.removeIf([](const QString& name) { return name.contains(other); });
    if (meant.isEmpty())
        meant = names;
    return int(names.indexOf(meant.value(meant.size() > 1 ? 1 : 0)));
}
QString nameAt(const QStringList& names, int index) { return index < 0 ? u"none"_s : names.at(index); }
int orElse(int value, int otherwise) { return value == -1 ? otherwise : value; }

bool isFault(media::DeviceState state)
{
    return state != media::DeviceState::Asking && state != media::DeviceState::Running;
}

} // namespace

OwnDevices::OwnDevices(media::Engine& engine, const SessionServices& services)
    : m_engine(engine), m_scheduler(services.platform.scheduler), m_info(services.info)
{
    m_cameraMode = {.size = {m_info.isSixteenNine ? 256 : GlobalInfo::minCamWidth, GlobalInfo::minCamHeight},
                    .framesPerSecond = GlobalInfo::minCamFrameRate,
                    .quality = GlobalInfo::camQuality};
    chooseMicrophoneMode();
    look();
}

void OwnDevices::chooseMicrophoneMode()
{
    const int quality = m_info.getMicEncodeQuality();
    m_info.setMicEncodeQuality(quality > 6 ? quality : GlobalInfo::micEncodeQual);
    m_info.setMicGain(orElse(m_info.getMicGain(), GlobalInfo::micGain));
    m_info.setMicRate(orElse(m_info.getMicRate(), GlobalInfo::micRate));
    if (m_info.getMicCodec().isEmpty() || m_info.getMicCodec() == "none"_L1)
        m_info.setMicCodec(QString::fromLatin1(GlobalInfo::micCodec));
    m_microphoneMode = {.encodeQuality = m_info.getMicEncodeQuality(), .gain = double(m_info.getMicGain())};
}

void OwnDevices::look()
{
    findCamera();
    findMicrophone();
}

void OwnDevices::findCamera()
{
    const QStringList names = m_engine.cameras();
    if (m_camera || (hasCamera() && names.contains(m_info.getVideoDeviceName())))
        return;
    const int index = chosen(names);
    m_info.HasVideoDevice = index >= 0;
    m_info.setIsDenied(names.isEmpty());
    m_info.setVideoDevNum(int(names.size()));
    m_info.setVideoIndex(index);
    m_info.setVideoDeviceName(nameAt(names, index));
    for (int i = 0; i < names.size(); ++i)
        m_info.debug(u"Cam name: %1 index: %2 inUse: %3"_s.arg(names.at(i))
                         .arg(i)
                         .arg(i == index ? u"true"_s : u"false"_s));
    if (index >= 0)
        setCameraMode(m_cameraMode);
}

void OwnDevices::findMicrophone()
{
    const QStringList names = m_engine.microphones();
    const int index = names.isEmpty() ? -1 : 0; // the one that the desktop uses
    if (m_microphone || (hasMicrophone() && nameAt(names, index) == m_info.getAudioDeviceName()))
        return;
    m_info.HasAudioDevice = index >= 0;
    m_info.setIsMicDenied(names.isEmpty());
    m_info.setAudioDevNum(int(names.size()));
    m_info.setAudioIndex(index);
    m_info.setAudioDeviceName(nameAt(names, index));
}

bool OwnDevices::hasCamera() const { return m_info.HasVideoDevice; }
bool OwnDevices::hasMicrophone() const { return m_info.HasAudioDevice; }

media::Camera* OwnDevices::openCamera()
{
    if (m_camera || !hasCamera())
        return m_camera.get();
    // The device keeps the size that it is opened with, so it gets the largest that others may ask for.
    media::CameraMode largest = m_cameraMode;
    largest.size = {GlobalInfo::maxCamWidth, m_info.isSixteenNine ? 360 : GlobalInfo::maxCamHeight};
    m_camera = m_engine.openCamera(m_info.getVideoDeviceName(), largest);
    const bool isDenied = !m_camera || m_camera->state() == media::DeviceState::Denied;
    m_info.setIsDenied(isDenied);
    if (isDenied) {
        m_camera.reset();
        return nullptr;
    }
    m_camera->setMode(m_cameraMode);
    m_camera->onState = [this](media::DeviceState state) { cameraFails(state); };
    emit pictureChanged();
    return m_camera.get();
}

media::Microphone* OwnDevices::openMicrophone()
{
    if (m_microphone || !hasMicrophone())
        return m_microphone.get();
    m_microphone = m_engine.openMicrophone(m_info.getAudioDeviceName(), m_microphoneMode);
    const bool isDenied = !m_microphone || m_microphone->state() == media::DeviceState::Denied;
    m_info.setIsMicDenied(isDenied);
    if (isDenied) {
        m_microphone.reset();
        return nullptr;
    }
    m_microphone->onState = [this](media::DeviceState state) { microphoneFails(state); };
    return m_microphone.get();
}

void OwnDevices::closeCamera()
{
    if (!m_camera)
        return;
    m_camera.reset();
    emit pictureChanged();
}

void OwnDevices::closeMicrophone() { m_microphone.reset(); }

media::Picture* OwnDevices::picture() const { return m_camera ? &m_camera->picture() : nullptr; }

void OwnDevices::setCameraMode(const media::CameraMode& mode)
{
    m_cameraMode = mode;
    if (m_camera)
        m_camera->setMode(mode);
    m_info.setCamQualityIndex(mode.quality);
    m_info.setCamBw(mode.bandwidth);
}

void OwnDevices::setEncodeQuality(int quality)
{
    m_microphoneMode.encodeQuality = quality;
    if (m_microphone)
        m_microphone->setMode(m_microphoneMode);
    m_info.setMicEncodeQuality(quality);
}

void OwnDevices::cameraFails(media::DeviceState state)
{
    if (!isFault(state))
        return;
    std::shared_ptr<media::Camera> reporting;
    if (state != media::DeviceState::Stalled) {
        reporting = std::move(m_camera);
        m_scheduler.post([reporting] {});
        m_info.setIsDenied(true);
        m_info.HasVideoDevice = state != media::DeviceState::Gone;
        emit pictureChanged();
    }
    if (onCameraFails)
        onCameraFails(state);
}

void OwnDevices::microphoneFails(media::DeviceState state)
{
    if (!isFault(state))
        return;
    std::shared_ptr<media::Microphone> reporting;
    if (state != media::DeviceState::Stalled) {
        reporting = std::move(m_microphone);
        m_scheduler.post([reporting] {});
        m_info.setIsMicDenied(true);
        m_info.HasAudioDevice = state != media::DeviceState::Gone;
    }
    if (onMicrophoneFails)
        onMicrophoneFails(state);
}

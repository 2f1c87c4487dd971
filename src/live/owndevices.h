#pragma once

#include "media/engine.h"

#include <QObject>

class GlobalInfo;
struct SessionServices;

// This user's camera and microphone: which of those at hand the class takes, and the devices themselves while
// they run. Each runs only as long as it is needed. What others have to know stands in the session state.
class OwnDevices : public QObject
{
    Q_OBJECT
public:
    OwnDevices(media::Engine& engine, const SessionServices& services);

    void look(); // for what is there now; a camera that was chosen stays while it is
    bool hasCamera() const;
    bool hasMicrophone() const;

    // None when there is no device, or it may not be used.
    media::Camera* openCamera();
    media::Microphone* openMicrophone();
    void closeCamera();
    void closeMicrophone();
    media::Camera* camera() const { return m_camera.get(); } // that runs
    media::Microphone* microphone() const { return m_microphone.get(); }
    media::Picture* picture() const; // what this user sees of himself

    const media::CameraMode& cameraMode() const { return m_cameraMode; }
    void setCameraMode(const media::CameraMode& mode);
    void setEncodeQuality(int quality); // of the microphone

    // One that runs gives nothing, was denied or pulled out. In the last two cases it is no longer here;
    // whoever uses it lets go of it now.
    std::function<void(media::DeviceState)> onCameraFails, onMicrophoneFails;

signals:
    void pictureChanged();

private:
    void findCamera();
    void findMicrophone();
    void chooseMicrophoneMode();
    void cameraFails(media::DeviceState state);
    void microphoneFails(media::DeviceState state);

    media::Engine& m_engine;
    Scheduler& m_scheduler;
    GlobalInfo& m_info;
    media::CameraMode m_cameraMode;
    media::MicrophoneMode m_microphoneMode;
    std::unique_ptr<media::Camera> m_camera;
    std::unique_ptr<media::Microphone> m_microphone;
};

#pragma once

#include "classroom/windows.h"
#include "live/camerawatch.h"
#include "live/publishdecision.h"
#include "live/publisherreports.h"
#include "live/publishingquality.h"

class OwnDevices;

// Sends this user's camera and microphone to the class, under the name that the server gives. A switch only
// tells the server what the user wants; what it grants comes back as a change of the control record, and then
// a stream begins anew.
class publishAVCom final : public IPublisher
{
public:
    publishAVCom(const WindowContext& context, media::Engine& engine, std::shared_ptr<OwnDevices> devices);
    ~publishAVCom() override;

    bool hasDevices() const override;
    void playPauseAudio() override;
    void playPauseVideo() override;
    void classBegan() override;
    void connectionLost() override;
    void checkVideoBandwidth() override { m_quality.checkVideoBandwidth(); }
    void videoCntrRestoredHandler() override { m_quality.videoCntrRestoredHandler(); }
    void videoSizeFSOEventHandler() override { m_quality.videoSizeFSOEventHandler(); }
    void setUpBwValueToFso() override { m_quality.setUpBwValueToFso(); }
    std::optional<CameraInUse> camera() const override;
    std::optional<MicrophoneInUse> microphone() const override;
    void setEncodeQuality(int quality) override;

private:
    void closeAllStreams() { m_streams.close(); }
    MediaFacts facts() const;
    void settle();
    void syncSettingsHandler();
    void follow(StreamWanted wanted);
    void admitWhatIsMissing(const MediaWanted& wanted);
    void ask();
    void refused();
    void publishVideo();
    void publishAudio();
    void heardOfStream(const QString& code);
    void stopSending(); // and lets go of the devices
    void letGoOfCamera();
    void letGoOfMicrophone();
    void reopenCamera();
    void forgetControls();
    void controlLost();
    void recordingStatusChanged();
    void republishVideo();
    void deviceFails(bool isCamera, media::DeviceState state);
    void tellOfFault(bool isCamera, media::DeviceState state);
    void lookAtStalled();

    void tellServer(Medium used);
    void writeControlRecord() const;
    void tellOldPhone() const;

    SessionServices m_services;
    ControlsLayer& m_controls;
    std::shared_ptr<OwnDevices> m_devices;

    ControlRecord m_status; // as the user wants it
    QString m_streamName;
    Consent m_cameraConsent = Consent::NotAsked, m_microphoneConsent = Consent::NotAsked;
    bool m_isAsking = false;
    bool m_isHangToldOf = false;        // since the camera was switched on
    std::unique_ptr<QObject> m_stalled; // while it's true what the user was told of a device that stalls
    bool m_isCameraStalled = false;     // else it's the microphone
    std::optional<Medium> m_lastSwitch; // for what the top bar says
    SentStreams m_streams;
    PublishingQuality m_quality;
    CameraWatch m_watch;
    PublisherReports m_reports;
    Lifetime m_life;
};

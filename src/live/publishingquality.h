#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "session/controlrecord.h"
#include "session/services.h"
#include "shell/camerasettings.h"

class ControlsLayer;
class OwnDevices;
class SControlsLayer;

// How good this user's picture and voice are sent: by the upload that was measured, by how large the others
// see him, and by what the class asks for. Rates are kbit/s.
//
// The picture is either held at one quality, whatever it costs, or held below a rate, whatever it looks like.
class PublishingQuality
{
public:
    struct Uses
    {
        SessionServices services;
        ControlsLayer& controls;
        SControlsLayer& streaming;
        OwnDevices& devices;
        const ControlRecord& status;
    };
    explicit PublishingQuality(const Uses& uses);

    void checkVideoBandwidth(); // chooses anew, for the picture and the voice
    void checkAudioBandwidth();
    void videoCntrRestoredHandler();
    void videoSizeFSOEventHandler(); // somebody else is large now
    void setUpBwValueToFso();        // tells the class what this user can send

    std::function<void()> onNewStreamNeeded; // for another size of the picture

    // From a change of the picture's size until the new stream, which keeps what was chosen.
    bool isBlockEvent = false;

    bool isQualityMode() const { return m_isQualityMode; }
    void holdBelow(double kbps); // from now on the rate counts

private:
    using Modes = CameraSettings::Modes;
    struct Tables
    {
        const Modes& popIn;
        const Modes& maximized;
        double allowances; // for everything that isn't the picture
    };
    Tables tables() const;

    void setBwInModes();
    void applyBest(const Modes& modes);
    void updateCameraQuality(double kbps, int quality);
    void updateCameraMode();
    void tryOneOnOneUpgradeCode();
    void audioQualUpdate();
    void degrade();
    void upgrade();
    void logCamera(int code) const;
    void chooseLater();
    bool isMaximized() const;
    bool isOwnLarge() const;

    SessionServices m_services;
    ControlsLayer& m_controls;
    OwnDevices& m_devices;
    const ControlRecord& m_status;

    bool m_isQualityMode = true;
    bool m_usesHd = false;       // whatever else speaks against it
    bool m_isUnmeasured = false; // the picture was chosen before the upload was known
    QString m_idInBig;           // who is large, by the newest record of the class
    QString m_sync;              // what that record says: "add", "res"
    std::vector<Timer> m_later;
    Lifetime m_life;
};

#pragma once

#include "base/value.h"

class CheckDeviceConfig;
class DeviceInfo;
class GlobalInfo;
class LocalStore;

// Who enters the class. Both records stay until the next class is entered; a client that comes back within
// the class sends them again.
class UserInformation
{
public:
    static constexpr int maxVideoCount = 6;

    UserInformation(const DeviceInfo& device, const CheckDeviceConfig& config)
        : m_device(device), m_config(config)
    {}

    // Takes what the session record tells: sessionID, isSessionUpdated, userCode, userType, userStaticID, ip,
    // poolName, udt, userName, userAudioDevice, userVideoDevice, userSettings.
    void getUserInfo(const Record& input, GlobalInfo& info);
    // By these ids the server takes a client that comes back for the same user.
    void rememberIds(const Record& user, LocalStore& store);
    // The same text for the same person each time, from which nobody else finds out who he is: ids are short,
    // and a plain digest would be found by trying them all. The store keeps what makes it this device's own.
    QString logMark(LocalStore& store) const;

    Record userInformationObj; // the connect record, sent with every connect request
    Record objUserExtraInfo;   // about the device, sent when the server asks

private:
    void addRememberedIds(const GlobalInfo& info);

    QString m_person; // an account, or the name of somebody without one
    const DeviceInfo& m_device;
    const CheckDeviceConfig& m_config;
};

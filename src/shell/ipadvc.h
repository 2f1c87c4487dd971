#pragma once

#include "device/platform.h"
#include "shell/application.h"
#include "shell/appupdate.h"

class AlertSpeaker;
class CheckDeviceConfig;
class GetPublicIP;
class PathUtilty;

// The running program before any class: what it finds out about itself when it starts, and what it watches
// from then on.
class IpadVC final : public Application
{
public:
    static QString version();

    struct Services
    {
        CheckDeviceConfig& device;
        const PathUtilty& paths;
        GetPublicIP& addresses;
        AlertSpeaker& alert;
        std::function<QString(const QString& key)> textOf;
    };
    IpadVC(Platform& platform, const Services& services);

    void preInitialize(); // before any screen is built
    void initialize();    // before the first screen is shown
    void creationComplete();
    // Home, or the class-link screen when the program was started with a link.
    void showFirstScreen(const QString& link = {});

    // Of the addresses that the system opens with this program: invitations, and the way back from the login
    // page of a social network.
    QStringList schemes() const;

    void launchSession(const Record& session) override;
    AppUpdate update;

private:
    void checkInterfaces();
    void askPublicAddress();
    void hearPublicAddress(const HttpReply& reply);
    void checkVersion(const HttpReply& reply);
    void install();
    void takeLink(const QString& argument);
    bool isSignIn(const QString& argument) const;

    Platform& m_platform;
    Services m_services;
    int m_addressRetries = 0;
    HttpCall m_versionCall;
    HttpCall m_addressCall;
    Timer m_addressPause;
    QObject m_life; // the connections to the device and the system end with it
};

#pragma once

#include "device/platform.h"
#include "shell/application.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/pathutilty.h"

// What the screens before a class stand on. The session state begins anew with every class that is left, so
// it is asked for at each use.
struct EntryHost
{
    Platform& platform;
    Application& application;
    IpadAlert& alert;
    GetPublicIP& addresses;
    const PathUtilty& paths;
    const CheckDeviceConfig& device;
    std::function<GlobalInfo&()> state;
    std::function<QString(const QString& key)> textOf;

    VirtualClassFacade& facade() const { return application.facade; }
    template <class T>
    T& proxy() const
    {
        return *facade().retrieveProxy<T>(QString::fromLatin1(T::NAME));
    }
};

// Registers the proxies, commands and mediators of the screens before a class. The host outlives the facade.
void registerEntry(EntryHost& host);

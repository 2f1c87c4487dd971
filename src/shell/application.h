#pragma once

#include "base/events.h"
#include "shell/events.h"
#include "shell/viewnavigator.h"
#include "shell/virtualclassfacade.h"

// What every screen can reach of the program. The object itself raises TryReconnect; IpadVC is the one that
// runs.
class Application : public EventTarget
{
public:
    explicit Application(Scheduler& scheduler) : vwAppOptions(scheduler), facade(scheduler) {}

    virtual void launchSession(const Record& session) = 0; // shows the live class over the screen on view
    void tryReconnect() const { raise<TryReconnect>(); }

    EventTarget dispatcher;     // application-wide: alerts raise their answers here, screens listen
    ViewNavigator vwAppOptions; // all screens
    VirtualClassFacade facade;

    bool isNetConnected = false;
    bool hasWiFi = false; // stays true when the device goes over to mobile data
};

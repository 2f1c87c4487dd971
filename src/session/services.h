#pragma once

#include "device/platform.h"

class ClassTime;
class GlobalInfo;
class IpadAlert;
class NotificatorManager;
class UserInformation;
class VCLogger;

// What the link to the media server needs of the program around it. Made anew for each class.
struct SessionServices
{
    Platform& platform;
    GlobalInfo& info;      // the session state
    UserInformation& user; // the connect record and the extra user details
    VCLogger& logger;
    IpadAlert& alert;
    NotificatorManager& notices; // "Your internet connection is lost."
    ClassTime& time;             // written by the clock, read by whoever stamps a record
};

#pragma once

#include "device/platform.h"

class ClassTime;
class EventTarget;
class GlobalInfo;
class IpadAlert;
class NotificatorManager;
class PathUtilty;
class Texts;
class UserInformation;
class VCLogger;
struct UserExpData;

// What the link to the media server needs of the program around it. Made anew for each class.
struct SessionServices
{
    Platform& platform;
    GlobalInfo& info;      // the session state
    UserInformation& user; // the connect record and the extra user details
    VCLogger& logger;
    const PathUtilty& paths;
    const Texts& texts;
    EventTarget& dispatcher; // of the application: here the live-class screen waits for the answers of alerts
    IpadAlert& alert;
    NotificatorManager& notices; // "Your internet connection is lost."
    ClassTime& time;             // written by the clock, read by whoever stamps a record
    UserExpData& figures;
};

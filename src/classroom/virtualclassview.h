#pragma once

#include "classroom/windows.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>

class Application;
class CheckDeviceConfig;
class GetPublicIP;
class PathUtilty;
class ResourceUtils;
class Texts;
struct UserExpData;

// What a live class needs of the program around it. All of it outlives the class.
struct LiveClassServices
{
    Platform& platform;
    Application& application;
    const CheckDeviceConfig& device;
    const GetPublicIP& addresses;
    ResourceUtils& languages;
    const PathUtilty& paths;
    const Texts& texts;
    IpadAlert& alert;
    NotificatorManager& notices;
    VCLogger& logger;
    UserInformation& user;
    ClassTime& time;
    UserExpData& figures;
};

// The live class, from its loading bar to the moment when the user has left it. LiveClassScreen.qml shows it.
class VirtualClassView : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("entering a class makes it")
public:
    // The session record is the one that the entry screens build.
    VirtualClassView(const Record& session, const LiveClassServices& services,
                     const ClassroomWindows& windows = {}, QObject* parent = nullptr);

signals:
    // Everything that belonged to the class is gone: show the class-link screen and free this object when the
    // running event has returned.
    void left();
};

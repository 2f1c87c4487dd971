/*
 * Puts the program's objects together on a given Platform and takes them through their three
 * starting steps in order, with an alert speaker that records what it is told.
 */
#pragma once

#include "shell/alertspeaker.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/ipadvc.h"
#include "shell/pathutilty.h"

struct FakeAlert final : AlertSpeaker
{
    QStringList notices;
    QString view = QStringLiteral("sl");
    void showNotice(const QString& message) override { notices.append(message); }
    void setCurrView(const QString& name) override { view = name; }
};

// The program as it starts, put together on any platform.
struct Program
{
    // The prefix "text of " lets a test tell a looked-up text from a bare key.
    explicit Program(Platform& platform)
        : paths(platform.settings), device(platform.device),
          addresses(platform.http, paths, platform.scheduler, platform.stores),
          app(platform, {device, paths, addresses, alert,
                         [](const QString& key) { return QStringLiteral("text of ") + key; }})
    {}
    void start()
    {
        app.preInitialize();
        app.initialize();
        app.creationComplete();
    }

    // Members are built in this order, and the later ones take the earlier ones.
    PathUtilty paths;
    CheckDeviceConfig device;
    GetPublicIP addresses;
    FakeAlert alert;
    IpadVC app;
};

#pragma once

#include "mediaplayer/window/mediahost.h"

class ControlsLayer;
class IMedia;
struct SessionServices;
struct WindowContext;

namespace mediaplayer {

// The live class as the shared player sees it.
class SessionMediaHost final : public MediaHost
{
public:
    SessionMediaHost(const SessionServices& services, ControlsLayer& controls);

    const DisplayComp::Uses& display() const override { return m_display; }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override;
    int userId() const override;
    bool isPresenter() const override;
    bool hasWritingControl() const override;
    double classTime() const override;
    bool hasHappened(double moment) const override;
    bool hasOtherPresenter() const override;
    QString organisationMedia() const override;
    QString operatorMedia() const override;
    QUrl library() const override;
    void log(int code, const QStringList& fields) override;
    bool isFirstFilm() override;
    void say(const QString& textKey) override;

private:
    const SessionServices& m_services;
    ControlsLayer& m_controls;
    const DisplayComp::Uses m_display;
    Lifetime m_life;
};

// For the code that puts a class together.
std::unique_ptr<IMedia> makeMediaPlayer(const WindowContext& context);

} // namespace mediaplayer

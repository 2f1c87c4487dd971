#pragma once

#include "whiteboard/workspace/boardhost.h"

class ControlsLayer;
class SControlsLayer;
struct SessionServices;

// The live class as a board sees it.
class SessionBoardHost final : public BoardHost
{
public:
    SessionBoardHost(const SessionServices& services, ControlsLayer& controls, SControlsLayer& streaming)
        : m_services(services), m_controls(controls), m_streaming(streaming)
    {}

    bool isConnected() const override;
    bool isReceiving() const override;
    void call(const QString& method, const ValueList& arguments) override;
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override;
    QString userId() const override;
    std::chrono::milliseconds classTimeAtJoin() const override;
    bool HasWrittingControl() const override;
    QString nameOf(const QString& userId) const override;
    void recordSent(qsizetype characters) override;
    void recordReceived(qsizetype characters) override;
    void writeLogs(const QString& code, const QStringList& fields) override;

private:
    void count(double& total, qsizetype characters) const;

    const SessionServices& m_services;
    ControlsLayer& m_controls;
    SControlsLayer& m_streaming;
};

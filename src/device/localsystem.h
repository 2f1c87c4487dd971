#pragma once

#include "device/system.h"

#include <QLocalServer>
#include <QLockFile>
#include <memory>

class ScreenKeeper;

// The system of this machine. One running instance for each folder of stores takes the links that later
// starts bring.
class LocalSystem final : public System
{
public:
    explicit LocalSystem(const QString& storeFolder);
    ~LocalSystem() override;

    // True when another instance runs and has taken the link; this one ends then. Of two that start at once,
    // one waits for the other to listen.
    bool handOver(const QString& link);
    void listen();

    bool openInBrowser(const QString& address) override;
    void keepAwake(bool on) override;
    void quit() override;

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void take(const QByteArray& line); // of another start

    QString m_name;
    QLockFile m_lock;
    QLocalServer m_server;
    bool m_wasSuspended = false;
    std::shared_ptr<ScreenKeeper> m_screen; // where there is a desktop to ask
};

#pragma once

#include "device/system.h"

#include <QLocalServer>
#include <QLockFile>

// The system of this machine. One running instance for each folder of stores takes the links that later
// starts bring.
class LocalSystem final : public System
{
public:
    explicit LocalSystem(const QString& storeFolder);

    // True when another instance runs and has taken the link; this one ends then. Of two that start at once,
    // one waits for the other to listen.
    bool handOver(const QString& link);
    void listen();

    bool openInBrowser(const QString& address) override;
    void keepAwake(bool on) override;
    void quit() override;

private:
    QString m_name;
    QLockFile m_lock;
    QLocalServer m_server;
};

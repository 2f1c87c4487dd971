#pragma once

#include <QObject>
#include <QString>

// What the program asks the system to do, and what the system hands to it.
class System : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;
    // Tells whether something opened it. Takes http, https and an app store's market only.
    virtual bool openInBrowser(const QString& address) = 0;
    virtual void keepAwake(bool on) = 0;
    virtual void quit() = 0;

signals:
    void linkReceived(const QString& link); // the program was opened, or asked while it runs, with this link or none
};

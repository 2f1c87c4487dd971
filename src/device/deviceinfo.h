#pragma once

#include <QList>
#include <QObject>
#include <QString>

struct NetworkInterface
{
    QString name; // "wifi" for wireless and wired, "mobile" for mobile data, as the rest of the program knows
                  // them
    bool active = false;
};

// What the program asks about the machine that it runs on. One version looks at the machine, one is filled
// from the settings, to try the branches of other systems.
class DeviceInfo : public QObject
{
    Q_OBJECT
public:
    using QObject::QObject;
    virtual QString osCode() const = 0;        // "android", "ios", "bb", "windows" or empty
    virtual QString osDescription() const = 0; // as people know it: "Debian GNU/Linux 12"
    virtual int dpi() const = 0;               // of the screen, as measured
    virtual QString language() const = 0;      // "en", "ar" …
    virtual QString propertyFile() const = 0;  // where Android keeps its build properties
    virtual double freeMemory() const = 0;     // bytes
    virtual double usedMemory() const = 0;     // by this program
    virtual double privateMemory() const = 0;  // the part of it that no other program shares
    virtual QList<NetworkInterface> interfaces() const = 0;

signals:
    void networkChanged();
};

#pragma once

#include "base/events.h"
#include "base/recordlist.h"

#include <QtQml/qqmlregistration.h>

// What the strip tells the window around it, which listens to ShowVideo only so far: it binds to hasChoice.
struct IncreaseWidth // there is something to choose now
{
    static constexpr auto name = "increaseWidth";
};
struct DecreaseWidth
{
    static constexpr auto name = "decreaseWidth";
};
struct ShowVideo // the user chose somebody
{
    static constexpr auto name = "showVideo";
    QString userID, userName;
};

// The strip below the big video: everybody else who can be seen, by name. Who is big now can't be chosen.
class RndHList : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the video window")
    Q_PROPERTY(QAbstractListModel* entries READ entries CONSTANT)
    Q_PROPERTY(bool hasChoice READ hasChoice NOTIFY changed)
public:
    void addNextElement(const QString& userName, const QString& userID);
    void removeElement(const QString& userName, const QString& userID);
    void rename(const QString& userID, const QString& userName);
    void setFocusOnItem(const QString& userID);
    Q_INVOKABLE void choose(int index);

    int count() const { return arrListImg.count(); }
    bool hasChoice() const { return count() > 1; }

    RecordList arrListImg{{QStringLiteral("userName"), QStringLiteral("userID"), QStringLiteral("enabled")}};

signals:
    void changed();

private:
    QAbstractListModel* entries() { return &arrListImg; }
};

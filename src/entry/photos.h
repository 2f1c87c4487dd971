#pragma once

#include "device/platform.h"
#include "drawing/picturecache.h"
#include "media/picture.h"

// The presenters' photos in the list of classes. Their addresses come from outside, as those on the boards
// do.
class Photos : public QObject
{
    Q_OBJECT
public:
    explicit Photos(const Platform& platform);

    Q_INVOKABLE media::Picture* of(const QString& address); // there is nothing to see until it has come

private:
    void show(const QString& address);

    PictureCache m_cache;
    QHash<QString, media::Picture*> m_photos;
};

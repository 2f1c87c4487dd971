#pragma once

#include "content/picturerequest.h"
#include "device/platform.h"
#include "media/picture.h"

namespace recording {

// The picture of whoever gave a past class. When it is touched it is seen large for a moment.
class Logo final : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the recording brings it")
    Q_PROPERTY(media::Picture* picture READ picture CONSTANT)
    Q_PROPERTY(bool isLarge READ isLarge NOTIFY changed)
public:
    static constexpr auto largeTime = 4s;

    Logo(Platform& platform, Worker& worker)
        : m_scheduler(platform.scheduler), m_request(platform.scheduler, platform.http, worker)
    {}
    void load(const QString& address); // none: an empty one
    Q_INVOKABLE void showLarge();

    media::Picture* picture() { return &m_picture; }
    bool isLarge() const { return m_isLarge; }

signals:
    void changed();

private:
    Scheduler& m_scheduler;
    media::Picture m_picture;
    bool m_isLarge = false;
    PictureRequest m_request;
    Timer m_end;
};

} // namespace recording

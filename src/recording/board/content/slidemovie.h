#pragma once

#include "content/picturerequest.h"
#include "content/playersettings.h"
#include "display/node.h"
#include "recording/board/content/localchannel.h"

namespace recording {

// Plays one slide of the older form, at the other end of a channel. What was downloaded is only ever read as
// a picture; a slide that is a program of its own stays blank, and its deck says what it is called.
class SlideMovie
{
public:
    SlideMovie(const PlayerSettings& settings, LocalChannel& channel, const QString& address);

    const display::NodePtr& picture() const { return m_picture; }
    bool isStill() const { return m_isStill; } // and gives no sound

private:
    void hear(const QString& command);
    void load(const QString& address);
    void report(const QString& call);

    LocalChannel& m_channel;
    QString m_client; // its end of the channel
    int m_slide = 0;
    bool m_isStill = false;
    QSizeF m_size;
    display::NodePtr m_picture = std::make_shared<display::Node>(QStringLiteral("slideMovie"));
    PictureRequest m_request;
    LocalChannel::End m_end;
};

} // namespace recording

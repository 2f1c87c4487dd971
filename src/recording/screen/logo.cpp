#include "recording/screen/logo.h"

#include "drawing/picturefile.h"

namespace recording {

void Logo::load(const QString& address)
{
    if (address.isEmpty())
        return;
    static constexpr QSize enough(200, 200); // for the large one on a fine screen
    HttpRequest request;
    request.url = QUrl(address);
    m_call = m_platform.http.send(request, [this](const HttpReply& reply) {
        if (reply.ok())
            m_picture.show(drawing::readPicture(reply.body, enough).image);
    });
}

void Logo::showLarge()
{
    m_isLarge = true;
    m_end = m_platform.scheduler.after(largeTime, [this] {
        m_isLarge = false;
        emit changed();
    });
    emit changed();
}

} // namespace recording

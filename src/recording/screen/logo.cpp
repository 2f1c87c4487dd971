/*
 * Fetches a picture by its address and hands it on for display, and enlarges it on request until a
 * four-second timer ends.
 */
#include "recording/screen/logo.h"

namespace recording {

void Logo::load(const QString& address)
{
    if (!address.isEmpty())
        m_request.get(address, {},
                      [this](const drawing::PictureFile& loaded) { m_picture.show(loaded.image); });
}

void Logo::showLarge()
{
    m_isLarge = true;
    m_end = m_scheduler.after(largeTime, [this] {
        m_isLarge = false;
        emit changed();
    });
    emit changed();
}

} // namespace recording

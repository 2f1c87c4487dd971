#include "recording/voices/maxviewcontainer.h"

namespace recording {

void MaxViewContainer::addVideo(const QString& name, bool big)
{
    if (!big && !m_big.isEmpty()) {
        m_strip.append(name);
        return;
    }
    if (!m_big.isEmpty())
        m_strip.append(m_big);
    m_big = name;
}

void MaxViewContainer::removeVideo(const QString& name)
{
    if (m_big == name)
        m_big.clear();
    else
        m_strip.removeOne(name);
}

void MaxViewContainer::setBigVideo(const QString& name)
{
    if (m_strip.removeOne(name))
        addVideo(name, true);
}

} // namespace recording

#include "content/documents/buttoncontainercomp.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

void ButtonContainerComp::turnTo(int page)
{
    m_zoomType = u"fz"_s;
    setPage(page, m_pages);
    raise<pagebar::ChangePageNo>();
}

void ButtonContainerComp::setPage(int page, int pages)
{
    m_page = std::min(page, pages);
    m_pages = pages;
    emit changed();
}

// To the next quarter, also from a value between two of them.
void ButtonContainerComp::zoomInBtn()
{
    const double beyond = std::fmod(m_zoom, step);
    zoomTo(m_zoom - (beyond > 0 ? beyond : step), u"z"_s);
}

void ButtonContainerComp::zoomOutBtn() { zoomTo(m_zoom + step - std::fmod(m_zoom, step), u"z"_s); }
void ButtonContainerComp::fitSizeBtn() { zoomTo(m_zoom, u"f"_s); }

void ButtonContainerComp::zoomTo(double zoom, const QString& type)
{
    m_zoomType = type;
    setZoomValue(zoom);
    raise<pagebar::ChangeZoomValue>();
}

void ButtonContainerComp::setZoomValue(double zoom)
{
    m_zoom = zoom;
    emit changed();
}

void ButtonContainerComp::rotAllBtn()
{
    m_zoomType = u"fz"_s;
    raise<pagebar::RotBtnClick>();
}

void ButtonContainerComp::setCanRotate(bool can)
{
    m_canRotate = can;
    emit changed();
}

QString ButtonContainerComp::zoomText() const { return QString::number(std::lround(m_zoom * 100)) + u'%'; }

void ButtonContainerComp::setShown(bool shown)
{
    m_isShown = shown;
    emit changed();
}

void ButtonContainerComp::setEnabled(bool enabled)
{
    m_isEnabled = enabled;
    emit changed();
}

#include "content/documents/buttoncontainercomp.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double rounding = 1e-6;

} // namespace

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

// To the next quarter, also from a value between two of them. What is a quarter but for its rounding is one.
void ButtonContainerComp::zoomInBtn() { zoomTo((std::ceil(m_zoom / step - rounding) - 1) * step, u"z"_s); }
void ButtonContainerComp::zoomOutBtn() { zoomTo((std::floor(m_zoom / step + rounding) + 1) * step, u"z"_s); }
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

#include "mediaplayer/display/mediascreen.h"

namespace mediaplayer {

namespace {
constexpr qsizetype longestTitle = 30;
}

void MediaScreen::setArea(const QSizeF& area)
{
    if (std::exchange(m_area, area) != area)
        emit areaChanged();
}

void MediaScreen::setTitle(const QString& label)
{
    const QString whole = label.trimmed();
    change(m_title, whole.size() > longestTitle ? whole.left(longestTitle) + QLatin1String("...") : whole);
}

void MediaScreen::showError(const QString& text, bool canTryAgain)
{
    m_error = text;
    m_canTryAgain = canTryAgain;
    m_isBusy = m_isLate = m_isSound = false;
    m_showsTopBar = true;
    m_showsBottomBar = false;
    emit changed();
}

// Taps didn't reach the bars meanwhile: the next film would have no controls.
void MediaScreen::hideError()
{
    if (m_error.isEmpty())
        return;
    m_error.clear();
    m_showsTopBar = m_showsBottomBar = true;
    emit changed();
}

void MediaScreen::toggleBars()
{
    if (!m_error.isEmpty() || m_isBusy)
        return;
    m_showsTopBar = m_showsBottomBar = !(m_showsTopBar && m_showsBottomBar);
    emit changed();
}

} // namespace mediaplayer

#include "recording/board/content/contentplayer.h"

#include "recording/board/content/contentaddress.h"
#include "shell/texts.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace recording {

ContentPlayer::ContentPlayer(Playback& playback, const Tab& tab)
    : isContentZoom(playback.session.isZoomed), m_address(contentAddress(tab.source)),
      m_pages(playerSettings(playback, m_address), isContentZoom ? PageLayout::forWideRooms : olderLayout)
{
    m_pages.waitingText = u"Loading...."_s;
    const auto follow = [this] { onChanged(); };
    m_pages.on<pages::PlayerLoadComplete>(m_life, follow);
    m_pages.on<pages::Error>(m_life, follow);
    m_pages.on<pages::FirstSlideError>(m_life, follow);
    m_pages.on<pages::PageShown>(m_life, follow);
    m_pages.on<pages::SlideError>(m_life, follow);
}

// Shapes were drawn over pages of this size and must meet them.
PageLayout ContentPlayer::olderLayout(QSizeF firstPage)
{
    constexpr double gap = 8, paper = 1600, largest = 1390, enlargement = 1.2;
    const double width = firstPage.width(), height = firstPage.height();
    const bool isLarge = width > paper || height > paper;
    QSizeF page = firstPage;
    if (isLarge)
        page = width > height ? QSizeF(largest, std::trunc(largest * height / width))
                              : QSizeF(std::trunc(largest * width / height), largest);
    const bool hasRoom = isLarge || (width * enlargement <= paper && height * enlargement <= paper);
    constexpr double narrow = 600;
    return {hasRoom && page.width() >= narrow ? page * enlargement : page, gap};
}

void ContentPlayer::open(const Tab&)
{
    m_page = 1;
    m_isTurned = true;
    m_zoom = 1;
    m_angle = 0;
}

void ContentPlayer::apply(const EventRecord& record)
{
    const int page = record.whole("sld", -1);
    if (record.kind() != "scrl"_L1 || page == -1)
        return;
    constexpr double smallest = 0.1, largest = 10;
    m_page = std::max(page, 1);
    m_isTurned = true;
    m_zoom = std::clamp(record.number("zv", 1), smallest, largest);
    m_angle = record.whole("sr", m_angle) % 360; // a class turns all pages at once
}

void ContentPlayer::show()
{
    if (std::exchange(m_triesAgain, false)) {
        if (m_pages.address().isEmpty())
            m_pages.loadXml(m_address);
        else if (m_pages.hasFailed() || m_pages.isPageMissing())
            m_pages.loadAgain();
    }
    if (!isLaidOut())
        return;
    m_pages.column()->setPosition({std::floor((paperWidth() - m_pages.pageSize().width()) / 2), 0});
    if (std::exchange(m_isTurned, false)) {
        m_pages.loadPageNo(classPage());
        for (int page = 1; m_angle != m_shownAngle && page <= m_pages.getTotalSlides(); ++page)
            m_pages.rotateSlide(page, 0, m_angle, true);
        m_shownAngle = m_angle;
        m_isAwaited = true;
    }
    m_isAwaited = m_isAwaited && m_pages.isPageLoading(classPage());
}

// The page whose top is nearest to that of the view is the one that people read.
void ContentPlayer::lookAt(double top)
{
    const int count = m_pages.getTotalSlides();
    if (count == 0)
        return;
    const int page = std::clamp(int(std::floor(top / m_pages.stride() + 0.5)) + 1, 1, count);
    if (page != m_pages.getCurrentPlayingSlide())
        m_pages.loadPageNo(page);
}

QSizeF ContentPlayer::paperSize() const
{
    const double length = m_pages.length();
    return {paperWidth(), length > 0 ? length : 1600.};
}

QRectF ContentPlayer::area() const
{
    return QRectF({}, paperSize()) | m_pages.area().translated(m_pages.column()->position());
}

double ContentPlayer::rise() const
{
    return std::max(0.0, (classPage() - 1) * m_pages.stride() - m_pages.boxOf(classPage()).top());
}

// Beside the speakers there is less room than there was in the class: a page is seen in its whole width.
double ContentPlayer::zoom(QSizeF view) const
{
    return m_zoom * std::min(1.0, view.width() / m_pages.area().width());
}

// Whoever scrolls to other pages while the class goes on doesn't stop it.
bool ContentPlayer::isLoading() const
{
    return (m_pages.getPlayerError() && !m_pages.hasFailed()) || m_isAwaited;
}

QString ContentPlayer::problem() const
{
    if (m_pages.hasFailed())
        return Texts::bundle().text(u"documentMissing"_s);
    return m_pages.isPageMissing()
               ? Texts::bundle().text(u"pageMissing"_s).arg(m_pages.getCurrentPlayingSlide())
               : QString();
}

} // namespace recording

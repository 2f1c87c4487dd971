#include "whiteboard/window/documenttab.h"

#include "whiteboard/workspace/workspace.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double paperWidth = 880; // room for notes beside the pages

} // namespace

DocumentTab::DocumentTab(WorkSpace& canvas, BoardView& view, TabViews& views, ButtonContainerComp& bar,
                         std::unique_ptr<SparkContentPlayer> player, int tab)
    : m_canvas(canvas), m_view(view), m_views(views), m_bar(bar), m_player(std::move(player)), m_tab(tab)
{
    BoardHost& host = canvas.host();
    m_player->on<pages::PlayerLoadComplete>(m_life, [this, &host] {
        const QSizeF size = m_player->pageSize();
        host.writeLogs(3302, {m_view.name, QString::number(size.width()), QString::number(size.height())});
        layOut();
    });
    m_player->on<pages::RotateEffectStart>(m_life, [this] { m_bar.setCanRotate(false); });
    m_player->on<pages::RotateEffectEnd>(m_life, [this] { m_bar.setCanRotate(true); });
    m_player->on<pages::PageShown>(m_life, [this] { onChanged(); });
    m_player->on<pages::Error>(m_life, [this, &host](const pages::Error& error) {
        const QString& text = error.errorMessageStr;
        if (text == "emptypatherror"_L1)
            host.writeLogs(3307);
        else if (text == "XmlLoadingIOError"_L1)
            host.writeLogs(3303, {m_player->address()});
        else if (text == "HTTPXMLSTATUS_Handler"_L1)
            host.writeLogs(3304, {error.eventStatus, m_player->address()});
        else
            host.writeLogs(3306, {text, m_player->address()});
        onChanged();
    });
    m_player->on<pages::FirstSlideError>(m_life, [this, &host](const pages::FirstSlideError& error) {
        host.writeLogs(3308, {error.errorMessageStr});
        onChanged();
    });
    m_player->on<pages::SlideError>(m_life, [this, &host](const pages::SlideError& error) {
        host.writeLogs(3309, {error.slideErrorMessageStr});
        onChanged();
    });
    hearBar();
}

DocumentTab::~DocumentTab()
{
    m_bar.off(m_life);
    m_canvas.remove(*m_player->column());
    m_canvas.setReach({});
    m_bar.setCanRotate(true); // whatever was turning
}

void DocumentTab::putOnCanvas()
{
    m_canvas.insert(1, m_player->column());
    if (isLaidOut())
        return; // after a lost connection all is where it was
    m_canvas.zoomTo(1);
    viewMoved();
}

void DocumentTab::resizePaper(QSizeF size)
{
    if (size != m_canvas.size())
        m_canvas.resize(size);
    makeRoom();
}

void DocumentTab::makeRoom()
{
    m_reach = QRectF({}, m_canvas.size()) | m_player->area().translated(m_player->column()->position());
    m_canvas.setReach(m_reach);
    place();
}

// Whatever reaches beyond the paper gets room around it, and all that was written keeps its place on the
// paper. Each page can be brought to the top of the view, also a short last one.
void DocumentTab::place()
{
    QSizeF content = m_reach.size() * zoom();
    if (isLaidOut())
        content.setHeight(
            std::max(content.height(), topOf(m_player->getTotalSlides()) + m_view.size.height()));
    m_view.resizeContent(content);
    const double beside = std::max(0.0, (m_view.size.width() - content.width()) / 2);
    m_canvas.setPosition(QPointF(beside, 0) - m_reach.topLeft() * zoom());
}

void DocumentTab::layOut()
{
    m_player->column()->setPosition({std::floor((paperWidth - m_player->pageSize().width()) / 2), 0});
    resizePaper({paperWidth, m_player->length()});
    m_bar.setPage(m_player->getCurrentPlayingSlide(), m_player->getTotalSlides());
    m_bar.setShown(true);
    zoomTo(1);
    onLaidOut();
}

void DocumentTab::hearBar()
{
    m_bar.on<pagebar::ChangePageNo>(m_life, [this] {
        const bool wasLedAside = m_view.movedBy == BoardView::Others; // to what somebody wrote on this page
        scrollToPage(m_bar.getCurrentPage(), wasLedAside ? withWholePage(0) : m_view.scrollPosition.x());
        m_views.propose(m_tab, view(), m_bar.getZoomType());
    });
    m_bar.on<pagebar::ChangeZoomValue>(m_life, [this] {
        const int page = m_bar.getCurrentPage();
        constexpr double margin = 18;
        const bool fits = m_bar.getZoomType() == "f"_L1;
        zoomTo(fits ? std::floor((m_view.size.width() - margin) / m_reach.width() * 100) / 100
                    : m_bar.getZoomValue());
        scrollToPage(page, withWholePage(0));
        m_views.propose(m_tab, view(), m_bar.getZoomType());
    });
    m_bar.on<pagebar::RotBtnClick>(m_life, [this] {
        turnPages(m_angle + 90, false);
        const auto shared = m_views.of(m_tab); // he may be looking elsewhere
        TabView turned = shared && shared->page > 0 ? *shared : view();
        turned.rotation = m_angle;
        if (m_view.movedBy == BoardView::Class) { // pages that lie have their edges elsewhere
            turned.across = 0;
            m_view.scrollTo({withWholePage(0), m_view.scrollPosition.y()}, BoardView::Class);
        }
        m_views.propose(m_tab, turned, m_bar.getZoomType());
    });
}

double DocumentTab::zoom() const { return m_canvas.scale().x(); }

void DocumentTab::zoomTo(double zoom)
{
    m_canvas.zoomTo(zoom);
    place();
    m_bar.setZoomValue(zoom);
    viewMoved();
    onChanged();
}

QSizeF DocumentTab::seenPage() const
{
    const QSizeF page = m_player->pageSize() * zoom();
    return m_angle % 180 == 0 ? page : page.transposed();
}

double DocumentTab::topOf(int page) const { return m_player->stride() * zoom() * (page - 1); }

void DocumentTab::scrollToPage(int page, double across)
{
    m_view.scrollTo({across, topOf(page)}, BoardView::Class);
    m_player->loadPageNo(page);
}

// The page whose top is nearest to that of the view is the current one.
void DocumentTab::viewMoved()
{
    if (!isLaidOut()) // an empty sheet, as high as what can be seen
        resizePaper({paperWidth, m_view.size.height()});
    place();
    if (!isLaidOut())
        return;
    m_player->layOnTop(m_view.scrollPosition.y() / zoom() + m_reach.top(), m_view.size.height() / zoom());
    const int page = int(std::floor(m_view.scrollPosition.y() / (m_player->stride() * zoom()) + 0.5)) + 1;
    if (page == m_bar.getCurrentPage())
        return;
    m_bar.setZoomType(u"fz"_s);
    m_bar.setPage(std::max(1, page), m_player->getTotalSlides());
    m_player->loadPageNo(m_bar.getCurrentPage());
    onChanged();
}

// What the class shares of the view: pages that lie don't change it, since all of them reach as far beyond
// their places as the first one does.
double DocumentTab::paperLength() const { return m_canvas.size().height() * zoom(); }

TabView DocumentTab::view() const
{
    return {m_view.scrollPosition.x() / m_view.contentSize.width(), m_view.scrollPosition.y() / paperLength(),
            zoom(), m_bar.getCurrentPage(), m_angle};
}

void DocumentTab::showWholePage()
{
    if (!isLaidOut())
        return;
    const QPointF now = m_view.scrollPosition;
    const bool fits = seenPage().width() <= m_view.size.width();
    // A window shrinks softly, and where its last step has left the page is nobody's wish.
    m_view.scrollTo({std::max(withWholePage(0), fits ? 0 : now.x()), now.y()}, m_view.movedBy);
}

void DocumentTab::followView(const TabView& shared)
{
    if (!isLaidOut())
        return;
    if (shared.zoom != zoom())
        zoomTo(shared.zoom);
    if (shared.page == 0) { // nobody has moved it yet
        scrollToPage(1, withWholePage(0));
        return;
    }
    // Who sees little of a page scrolls farther down than others need to. Below the last page is nothing.
    const double furthest = m_view.contentSize.height() - m_view.size.height();
    m_view.scrollTo({withWholePage(shared.across * m_view.contentSize.width()),
                     std::min(shared.down * paperLength(), furthest)},
                    BoardView::Class);
    viewMoved();
}

// Who sees all of the paper tells its left edge, and a narrower screen has the pages in its middle. Where
// they are wider than that, their white margins are cut first, and then the right side. Pages that lie have
// less white beside their text.
double DocumentTab::withWholePage(double across) const
{
    const QSizeF seen = seenPage();
    const double width = seen.width();
    const double white = width / (width > seen.height() ? 24 : 12);
    const double middle =
        m_player->column()->position().x() + m_player->pageSize().width() / 2 - m_reach.left();
    const double left = middle * zoom() - width / 2;
    const double spare = m_view.size.width() - width; // beside a page
    double wanted = std::floor(std::min(left - spare / 2, left + white));
    if (spare < 0 && across > left)
        wanted = across;
    else if (spare >= 0 && across > 0)
        wanted = std::clamp(across, std::max(0.0, left - spare), left);
    return std::clamp(wanted, 0.0, std::max(0.0, m_view.contentSize.width() - m_view.size.width()));
}

void DocumentTab::followRotation(bool atOnce)
{
    if (const auto shared = m_views.of(m_tab); isLaidOut() && shared && shared->rotation != m_angle)
        turnPages(shared->rotation, atOnce);
}

void DocumentTab::turnPages(int angle, bool atOnce)
{
    for (int page = 1; page <= m_player->getTotalSlides(); ++page)
        m_player->rotateSlide(page, m_angle, angle, atOnce);
    m_angle = angle;
    makeRoom();
    viewMoved();
}

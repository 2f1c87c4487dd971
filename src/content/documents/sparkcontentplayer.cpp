#include "content/documents/sparkcontentplayer.h"

#include "net/xml.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr RetryRule elevenTimes{.tries = 11};
constexpr auto turnTime = 500ms;
constexpr qsizetype mostPages = 5000; // each has a place in the column, loaded or not

} // namespace

PageLayout PageLayout::forWideRooms(QSizeF firstPage)
{
    constexpr double width = 680;
    if (firstPage.width() <= firstPage.height())
        return {firstPage};
    return {{width, width * firstPage.height() / firstPage.width()}, firstPage.width() * 0.12};
}

SparkContentPlayer::SparkContentPlayer(const PlayerSettings& settings, PageLayout::Rule layout)
    : m_settings(settings), m_layoutRule(layout), m_list(settings.scheduler, settings.http)
{
    m_column->takesInput = false;
    m_list.freshKey = u"r"_s;
    m_list.onRetry = [this](const HttpReply& reply) {
        if (!m_hasFailed)
            raise(pages::Error{u"HTTPXMLSTATUS_Handler"_s, QString::number(reply.status)});
    };
}

void SparkContentPlayer::loadXml(const QString& address)
{
    m_isPlayerError = true; // until the pages stand
    m_hasFailed = false;
    m_address = address;
    m_first.reset(); // or its size would lay out the pages once more
    m_again.cancel();
    m_pause.restart();
    if (address.isEmpty() || address == "undefined"_L1) {
        m_hasFailed = true;
        raise(pages::Error{u"emptypatherror"_s, {}});
    } else {
        readList();
    }
}

void SparkContentPlayer::readList()
{
    m_list.get(m_address, elevenTimes, [this](const HttpReply& reply) { readPages(reply); });
}

void SparkContentPlayer::readPages(const HttpReply& reply)
{
    if (!reply.ok()) {
        fail(pages::Error{u"XmlLoadingIOError"_s, {}}, mayComeLater(reply));
        return;
    }
    m_addresses.clear();
    if (const auto root = XmlNode::read(reply.body)) {
        for (const XmlNode& list : root->children("slides")) {
            for (const XmlNode& page : list.children("slide")) {
                if (m_addresses.size() == mostPages)
                    break;
                m_addresses.append(page.child("fileurl").text().trimmed());
            }
        }
    }
    if (m_addresses.isEmpty())
        fail(pages::Error{u"Catch Xml loading Error in xmlLoadCompleteHandler."_s, {}});
    else
        measureFirstPage();
}

// A failure is told once, and what failed is tried again until it comes.
template <class Event>
void SparkContentPlayer::fail(const Event& event, bool mayComeLater)
{
    if (mayComeLater)
        m_again = m_settings.scheduler.after(m_pause.next(), [this] { readList(); });
    if (!std::exchange(m_hasFailed, true))
        raise(event);
}

// The first bytes of a page tell its size. Whoever reads another one needs no more of the first page now.
void SparkContentPlayer::measureFirstPage()
{
    const QString address = m_settings.hosts.fileAddress(m_addresses.front());
    m_first = std::make_unique<PictureRequest>(m_settings.scheduler, m_settings.http, m_settings.worker);
    m_first->onSize = [this](QSize size) {
        layOut(size, [this](SlideContComponent& page) { page.waitFor(std::move(m_first)); });
    };
    m_first->get(address, elevenTimes, [this, address](const drawing::PictureFile& first) {
        if (first.image.isNull())
            fail(pages::FirstSlideError{u"Dummy Slide Input Output Error_Path:"_s + address},
                 m_first->mayComeLater());
        else
            layOut(first.size, [&](SlideContComponent& page) { page.show(first.image); });
    });
}

void SparkContentPlayer::layOut(QSizeF firstPage, const std::function<void(SlideContComponent&)>& fillFirst)
{
    m_layout = m_layoutRule(firstPage);
    for (int number = 1; number <= m_addresses.size(); ++number) {
        const auto page = std::make_shared<SlideContComponent>(m_settings, number, pageSize(), waitingText);
        page->setPosition({pageSize().width() / 2, (number - 1) * stride() + pageSize().height() / 2});
        page->setRotation(m_angles.value(number));
        page->onError = [this, number](const QString& reason) {
            raise(pages::SlideError{u"Slide "_s + reason + u'_' + QString::number(number)});
        };
        page->onSlow = [this] {
            m_isSlow = m_wasSlow = true;
            tellIfAwaited(true);
        };
        page->onDone = [this, number] { pageIsDone(number); };
        m_column->add(page);
        m_pages.push_back(page);
    }
    fillFirst(*m_pages.front());
    m_isPlayerError = m_hasFailed = false;
    m_pause.restart();
    raise<pages::PlayerLoadComplete>();
    loadPageNo(m_current);
}

double SparkContentPlayer::length() const
{
    return m_pages.empty() ? 0 : (getTotalSlides() - 1) * stride() + pageSize().height();
}

QRectF SparkContentPlayer::boxOf(int page) const
{
    const QSizeF size = pageSize();
    const QPointF centre(size.width() / 2, (page - 1) * stride() + size.height() / 2);
    const QTransform turned = QTransform().rotate(std::fmod(m_angles.value(page), 360));
    return turned.mapRect(QRectF({-size.width() / 2, -size.height() / 2}, size)).translated(centre);
}

QRectF SparkContentPlayer::area() const
{
    QRectF area(0, 0, pageSize().width(), length());
    for (const int page : m_angles.keys()) {
        if (find(page))
            area |= boxOf(page);
    }
    return area;
}

// Wide pages that were turned lie over each other's edges. Who sees all of a page reads the one at the top of
// his view, and who sees little of it the one in the middle.
void SparkContentPlayer::layOnTop(double top, double height)
{
    if (m_pages.empty())
        return;
    const double longest = std::max(pageSize().width(), pageSize().height());
    const double middle = top + std::min(height, longest) / 2 - pageSize().height() / 2;
    const int nearest =
        int(std::clamp(std::floor(middle / stride() + 0.5) + 1, 1.0, double(getTotalSlides())));
    const bool isCovered = nearest < getTotalSlides() && boxOf(nearest + 1).top() < boxOf(nearest).bottom();
    const int onTop = isCovered ? nearest : 0;
    const int before = std::exchange(m_onTop, onTop);
    if (before == onTop)
        return;
    if (before > 0)
        m_pages[size_t(before - 1)]->moveTo(before - 1);
    if (onTop > 0)
        m_pages[size_t(onTop - 1)]->moveTo(getTotalSlides() - 1);
}

// More pages ahead than behind. At the ends of the document there are fewer.
bool SparkContentPlayer::isHeld(int page) const
{
    return page > m_current - memorySize / 2 && page <= m_current + memorySize / 2;
}

void SparkContentPlayer::loadPageNo(int page)
{
    const bool isOther = std::exchange(m_current, page) != page && getTotalSlides() > 0;
    if (isOther) { // nobody waits for what failed while others were on view
        m_resting.clear();
        m_again.cancel();
        m_pause.restart();
    }
    for (int number = 1; number <= getTotalSlides(); ++number) {
        if (!isHeld(number) || (isOther && number == page && find(number)->isMissing()))
            drop(number);
    }
    loadNext();
    tellIfAwaited();
}

void SparkContentPlayer::drop(int number)
{
    SlideContComponent& page = *m_pages[size_t(number - 1)];
    if (!page.isEmpty())
        page.unloadLoaders();
    m_resting.remove(number);
}

// The page on view comes first and alone, then those around it one by one: together they would hold each
// other up on a slow line, and the voices of the class with them. There only those beside it come ahead.
void SparkContentPlayer::loadNext()
{
    const auto isWanted = [this](int number) {
        return find(number) && !find(number)->isShown() && !find(number)->isUnreadable() &&
               !m_resting.contains(number);
    };
    int next = isWanted(m_current) ? m_current : 0;
    for (int number = 1; number <= getTotalSlides(); ++number) {
        if (!isHeld(number))
            continue;
        if (next == 0 && isWanted(number) && (!m_isSlow || std::abs(number - m_current) == 1))
            next = number;
        if (!find(number)->isLoading())
            continue;
        if (next != m_current || number == m_current)
            return;
        drop(number);
    }
    if (next == 0)
        return;
    m_wasSlow = false;
    m_pages[size_t(next - 1)]->loadSlideInContainer(m_addresses[next - 1]);
}

void SparkContentPlayer::pageIsDone(int number)
{
    const bool isMissing = find(number)->isMissing();
    m_isSlow = std::exchange(m_wasSlow, false) || (isMissing && m_isSlow);
    if (isMissing && !find(number)->isUnreadable()) {
        m_resting.insert(number);
        if (!m_again.active()) {
            m_again = m_settings.scheduler.after(m_pause.next(), [this] {
                m_resting.clear();
                loadNext();
            });
        }
    } else if (m_resting.isEmpty()) {
        m_pause.restart();
    }
    loadNext();
    tellIfAwaited();
    if (!isMissing)
        raise<pages::PageShown>();
}

// From when a page comes slowly until none is on its way.
void SparkContentPlayer::tellIfAwaited(bool comesSlowly)
{
    const bool isAwaited =
        (m_isAwaited || comesSlowly) &&
        std::any_of(m_pages.begin(), m_pages.end(), [](const auto& page) { return page->isLoading(); });
    if (std::exchange(m_isAwaited, isAwaited) != isAwaited)
        raise(ContentAwaited{isAwaited});
}

void SparkContentPlayer::loadAgain()
{
    if (m_isPlayerError) {
        loadXml(m_address);
        return;
    }
    for (int number = 1; number <= getTotalSlides(); ++number) {
        if (find(number)->isMissing())
            drop(number);
    }
    m_pause.restart();
    loadNext();
}

const SlideContComponent* SparkContentPlayer::find(int page) const
{
    return page >= 1 && page <= getTotalSlides() ? m_pages[size_t(page - 1)].get() : nullptr;
}

bool SparkContentPlayer::isPageMissing() const { return find(m_current) && find(m_current)->isMissing(); }
bool SparkContentPlayer::isPageLoading(int page) const
{
    return find(page) && find(page)->isLoading() && !find(page)->isMissing();
}

// Nobody sees pages turn that are not loaded, or that are turned while the document opens.
void SparkContentPlayer::rotateSlide(int number, double from, double to, bool atOnce)
{
    m_angles[number] = to;
    if (number < 1 || number > getTotalSlides())
        return;
    const auto& page = m_pages[size_t(number - 1)];
    std::erase_if(m_turns, [&](const Turn& turn) { return turn.page == page; });
    if (atOnce || !isHeld(number)) {
        page->setRotation(to);
        return;
    }
    m_turns.push_back({page, from, to, m_settings.scheduler.now()});
    if (m_turning.active())
        return;
    raise<pages::RotateEffectStart>();
    m_turning = m_settings.scheduler.every(Scheduler::frame, [this] { turnFurther(); });
}

void SparkContentPlayer::turnFurther()
{
    const auto now = m_settings.scheduler.now();
    for (const Turn& turn : m_turns) {
        const double part = std::min(1.0, double((now - turn.start).count()) / turnTime.count());
        const double eased = part * part * (3 - 2 * part);
        turn.page->setRotation(turn.from + (turn.to - turn.from) * eased);
    }
    std::erase_if(m_turns, [&](const Turn& turn) { return now - turn.start >= turnTime; });
    if (!m_turns.empty())
        return;
    m_turning.cancel();
    raise<pages::RotateEffectEnd>();
}

#include "content/documents/sparkcontentplayer.h"

#include "net/xml.h"

#include <algorithm>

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
    : m_settings(settings), m_layoutRule(layout), m_list(settings.scheduler, settings.http),
      m_first(settings.scheduler, settings.http, settings.worker)
{
    m_column->takesInput = false;
    m_list.freshKey = u"r"_s;
    m_list.onRetry = [this](const HttpReply& reply) {
        raise(pages::Error{u"HTTPXMLSTATUS_Handler"_s, QString::number(reply.status)});
    };
}

void SparkContentPlayer::loadXml(const QString& address)
{
    m_isPlayerError = true; // until the pages stand
    m_hasFailed = false;
    m_address = address;
    if (address.isEmpty() || address == "undefined"_L1)
        fail(u"emptypatherror"_s);
    else
        m_list.get(address, elevenTimes, [this](const HttpReply& reply) { readPages(reply); });
}

void SparkContentPlayer::readPages(const HttpReply& reply)
{
    if (!reply.ok()) {
        fail(u"XmlLoadingIOError"_s);
        return;
    }
    m_addresses.clear();
    if (const auto root = XmlNode::read(reply.body)) {
        for (const XmlNode& page : root->child("slides").children("slide")) {
            if (m_addresses.size() == mostPages)
                break;
            m_addresses.append(page.child("fileurl").text().trimmed());
        }
    }
    if (m_addresses.isEmpty())
        fail(u"Catch Xml loading Error in xmlLoadCompleteHandler."_s);
    else
        measureFirstPage();
}

void SparkContentPlayer::fail(const QString& message)
{
    m_hasFailed = true;
    raise(pages::Error{message, {}});
}

void SparkContentPlayer::measureFirstPage()
{
    const QString address = m_settings.hosts.fileAddress(m_addresses.front());
    m_first.get(address, elevenTimes, [this, address](const drawing::PictureFile& first) {
        if (!first.image.isNull()) {
            layOut(first.size);
            return;
        }
        m_hasFailed = true;
        raise(pages::FirstSlideError{u"Dummy Slide Input Output Error_Path:"_s + address});
    });
}

void SparkContentPlayer::layOut(QSizeF firstPage)
{
    m_layout = m_layoutRule(firstPage);
    for (int number = 1; number <= m_addresses.size(); ++number) {
        const auto page = std::make_shared<SlideContComponent>(m_settings, number, pageSize(), waitingText);
        page->setPosition({pageSize().width() / 2, (number - 1) * stride() + pageSize().height() / 2});
        page->setRotation(m_angles.value(number));
        page->onError = [this, number](const QString& reason) {
            raise(pages::SlideError{u"Slide "_s + reason + u'_' + QString::number(number)});
        };
        page->onShown = [this] { raise<pages::PageShown>(); };
        m_column->add(page);
        m_pages.push_back(page);
    }
    m_isPlayerError = false;
    raise<pages::PlayerLoadComplete>();
    loadPageNo(m_current);
}

double SparkContentPlayer::length() const
{
    return m_pages.empty() ? 0 : (getTotalSlides() - 1) * stride() + pageSize().height();
}

// More pages ahead than behind. At the ends of the document there are fewer.
void SparkContentPlayer::loadPageNo(int page)
{
    m_current = page;
    const int last = std::min(page + memorySize / 2, getTotalSlides());
    const int first = std::max(page - memorySize / 2 + 1, 1);
    for (int number = 1; number <= getTotalSlides(); ++number) {
        SlideContComponent& other = *m_pages[size_t(number - 1)];
        if ((number < first || number > last) && other.isLoaded())
            other.unloadLoaders();
    }
    load(page);
    for (int number = first; number <= last; ++number)
        load(number);
}

void SparkContentPlayer::load(int number)
{
    if (number < 1 || number > getTotalSlides() || m_pages[size_t(number - 1)]->isLoaded())
        return;
    m_pages[size_t(number - 1)]->loadSlideInContainer(m_addresses[number - 1]);
}

void SparkContentPlayer::loadAgain()
{
    if (m_isPlayerError) {
        loadXml(m_address);
        return;
    }
    for (const auto& page : m_pages) {
        if (page->isMissing())
            page->unloadLoaders();
    }
    loadPageNo(m_current);
}

const SlideContComponent* SparkContentPlayer::find(int page) const
{
    return page >= 1 && page <= getTotalSlides() ? m_pages[size_t(page - 1)].get() : nullptr;
}

bool SparkContentPlayer::isPageMissing() const { return find(m_current) && find(m_current)->isMissing(); }
bool SparkContentPlayer::isPageLoading(int page) const { return find(page) && find(page)->isLoading(); }

// Nobody sees pages turn that are not loaded, or that are turned while the document opens.
void SparkContentPlayer::rotateSlide(int number, double from, double to, bool atOnce)
{
    m_angles[number] = to;
    if (number < 1 || number > getTotalSlides())
        return;
    const auto& page = m_pages[size_t(number - 1)];
    std::erase_if(m_turns, [&](const Turn& turn) { return turn.page == page; });
    if (atOnce || !page->isLoaded()) {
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

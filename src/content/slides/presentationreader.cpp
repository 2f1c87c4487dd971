#include "content/slides/presentationreader.h"

#include "base/numbers.h"
#include "net/xml.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr RetryRule once;

// Of "…/id/folder/file.xml" the status is "…/id/id.xml".
QString statusAddress(const QString& document)
{
    const QString folder = document.section(u'/', 0, -3);
    return folder + u'/' + folder.section(u'/', -1) + ".xml"_L1;
}

} // namespace

PresentationReader::PresentationReader(Scheduler& scheduler, HttpClient& http, ContentHosts hosts,
                                       SlideAddresses addresses)
    : m_scheduler(scheduler), m_hosts(std::move(hosts)), m_addresses(std::move(addresses)),
      m_status(m_addresses.isBeingConverted ? statusAddress(m_addresses.document) : QString()),
      m_request(scheduler, http), m_more(scheduler, http)
{
    m_more.freshKey = u"n"_s;
}

void PresentationReader::start()
{
    m_next.cancel();
    if (m_status.isEmpty())
        readWhole();
    else
        readStatus();
}

void PresentationReader::stop()
{
    m_request.cancel();
    m_more.cancel();
    m_next.cancel();
}

void PresentationReader::readStatus()
{
    m_request.get(m_status, once, [this](const HttpReply& reply) {
        const auto status = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
        if (!status) {
            if (m_presentation.slides.empty()) // it may wait for its turn as long as it likes
                m_next = m_scheduler.after(m_statusPause.next(), [this] { readStatus(); });
            else
                waitForMore(2500ms);
            return;
        }
        m_next.cancel();
        m_statusPause.restart();
        if (status->attribute("state") == "f"_L1) {
            onFailed();
            return;
        }
        m_expected = std::clamp(readInt(status->attribute("ts")), 0, Presentation::mostSlides);
        onConversion(m_expected, m_status.section(u'/', -2, -2));
        readWhole();
    });
}

void PresentationReader::readWhole()
{
    m_addresses.document = m_hosts.fileAddress(m_addresses.document);
    m_request.get(m_addresses.document, once, [this](const HttpReply& reply) {
        auto read = reply.ok() ? Presentation::read(reply.body) : std::nullopt;
        if (!read) {
            missed(reply.ok() || mayComeLater(reply));
            return;
        }
        m_presentation = *std::move(read);
        const int count = int(m_presentation.slides.size());
        m_expected = m_status.isEmpty() ? count : std::max(m_expected, count);
        waitForMore(2500ms);
        onRead();
    });
}

// What has been read before isn't lost with an answer, and the conversion may still go on.
void PresentationReader::missed(bool mayComeLater)
{
    if (!m_presentation.slides.empty()) {
        waitForMore(2500ms);
        return;
    }
    if (mayComeLater)
        m_next = m_scheduler.after(m_pause.next(), [this] { start(); });
    onFailed();
}

void PresentationReader::readAgain()
{
    m_more.get(m_addresses.document, once, [this](const HttpReply& reply) {
        auto read = reply.ok() ? Presentation::read(reply.body) : std::nullopt;
        if (!read) {
            waitForMore(++m_failures <= 2 ? 2000ms : 1500ms);
            return;
        }
        m_presentation = *std::move(read);
        if (m_presentation.isInDoubt)
            readStatus();
        waitForMore(2500ms);
        onGrown();
    });
}

void PresentationReader::waitForMore(Scheduler::Duration pause)
{
    if (m_presentation.slides.size() < size_t(m_expected))
        m_next = m_scheduler.after(pause, [this] { readAgain(); });
}

#include "content/documents/slidecontcomponent.h"

#include <QFontMetricsF>

using namespace Qt::StringLiterals;

namespace {

constexpr RetryRule once, tenTimes{.tries = 10};

} // namespace

SlideContComponent::SlideContComponent(const PlayerSettings& settings, int number, QSizeF size,
                                       const QString& waiting)
    : Node(u"cont_"_s + QString::number(number)), m_settings(settings), m_number(number), m_size(size),
      m_waiting(waiting)
{
    takesInput = false; // people write on the board that lies over the pages
    drawPlaceholder();
}

void SlideContComponent::loadSlideInContainer(const QString& address)
{
    m_request = std::make_unique<PictureRequest>(m_settings.scheduler, m_settings.http, m_settings.worker);
    m_request->file().onRetry = [this](const HttpReply&) { onError(u"HTTP Error"_s); };
    m_request->onSlow = [this] { onSlow(); };
    m_request->get(m_settings.hosts.fileAddress(address), m_isMissing ? once : tenTimes,
                   [this](const drawing::PictureFile& loaded) { end(loaded.image); });
}

void SlideContComponent::waitFor(std::unique_ptr<PictureRequest> request)
{
    m_request = std::move(request);
    m_request->onSlow = [this] { onSlow(); };
    m_request->goOnFor([this](const drawing::PictureFile& loaded) { end(loaded.image); });
}

void SlideContComponent::end(const QImage& picture)
{
    m_mayComeLater = m_request->mayComeLater();
    m_request.reset();
    if (picture.isNull())
        miss();
    else
        show(picture);
    onDone();
}

void SlideContComponent::unloadLoaders()
{
    m_request.reset();
    m_isMissing = m_isShown = false;
    drawPlaceholder();
}

void SlideContComponent::miss()
{
    if (std::exchange(m_isMissing, true))
        return;
    drawPlaceholder();
    onError(u"IOError"_s);
}

void SlideContComponent::show(const QImage& picture)
{
    m_isMissing = false;
    m_isShown = true;
    clearDrawing();
    draw(sheet(Qt::white)); // pictures may be transparent
    draw(display::Picture{picture, box()});
}

display::Figure SlideContComponent::sheet(QColor colour) const
{
    constexpr double edge = 0.5; // else nobody sees where white paper ends
    QPainterPath outline;
    outline.addRect(box().adjusted(-edge, -edge, edge, edge));
    return {outline, display::Line{1, QColor(0xC9D1DE), Qt::FlatCap, Qt::MiterJoin}, colour};
}

// A sheet with the page's number: whoever scrolls fast sees where he is.
void SlideContComponent::drawPlaceholder()
{
    const bool isWaiting = !m_waiting.isEmpty() && !m_isMissing;
    clearDrawing();
    draw(sheet(QColor(0xFAFBFD)));
    const auto write = [this](const QString& text, int size, QColor colour, double place) {
        QFont font;
        font.setPixelSize(size);
        const QSizeF room(QFontMetricsF(font).horizontalAdvance(text) + 2, size * 1.4);
        draw(display::Label{
            text, {-room.width() / 2, place * room.height(), room.width(), room.height()}, font, colour});
    };
    write(QString::number(m_number), std::clamp(int(m_size.height() / 8), 12, 200), QColor(0xD5DBE6),
          isWaiting ? -1 : -0.5);
    if (isWaiting)
        write(m_waiting, 18, QColor(u"green"_s), 0);
}

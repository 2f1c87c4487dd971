#include "recording/board/content/slidemovie.h"

#include <QUrlQuery>

using namespace Qt::StringLiterals;

namespace recording {

static bool isPicture(const QString& address)
{
    static const QStringList endings{u"jpg"_s, u"jpeg"_s, u"png"_s, u"gif"_s, u"bmp"_s, u"webp"_s};
    return endings.contains(address.section(u'?', 0, 0).section(u'.', -1).toLower());
}

SlideMovie::SlideMovie(const PlayerSettings& settings, LocalChannel& channel, const QString& address)
    : m_channel(channel), m_request(settings.scheduler, settings.http, settings.worker)
{
    // The slide's own address stands in front, as it was written, and may have a query of its own.
    const qsizetype from = address.indexOf("?u="_L1) + 3, to = address.lastIndexOf("&isPlay="_L1);
    const QUrlQuery query(address.sliced(to + 1));
    const auto number = [&query](const QString& key) { return query.queryItemValue(key).toDouble(); };
    m_client = query.queryItemValue(u"r"_s);
    m_slide = int(number(u"sn"_s));
    m_size = {number(u"swd"_s), number(u"sht"_s)};
    m_end = channel.open(query.queryItemValue(u"s"_s),
                         [this](const QString& command, const QVariantMap&) { hear(command); });
    report(u"LCConnected"_s);
    load(address.sliced(from, to - from));
}

void SlideMovie::load(const QString& address)
{
    m_isStill = isPicture(address);
    if (!m_isStill) {
        report(u"CallComplete"_s);
        return;
    }
    m_request.get(address, {}, [this](const drawing::PictureFile& loaded) {
        if (!loaded.image.isNull())
            m_picture->draw(display::Picture{loaded.image, {{}, m_size}});
        report(loaded.image.isNull() ? u"ErrorLoading"_s : u"CallComplete"_s);
    });
}

// A picture looks the same whatever it is told to play.
void SlideMovie::hear(const QString& command)
{
    if (command == "ScaleSlide"_L1)
        report(u"ResizeDone"_s); // whoever shows the slide scales it with all that lies on it
}

void SlideMovie::report(const QString& call)
{
    m_channel.send(m_client, call,
                   {{u"slide"_s, m_slide}, {u"width"_s, m_size.width()}, {u"height"_s, m_size.height()}});
}

} // namespace recording

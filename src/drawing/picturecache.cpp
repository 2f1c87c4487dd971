#include "drawing/picturecache.h"

#include "drawing/bmp.h"

#include <QBuffer>
#include <QImageReader>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 largestFile = 16 << 20;
constexpr int largestSide = 3200; // twice a board; photographs have more, and would only take time and memory

QImage decode(const QString& address, const QByteArray& file)
{
    if (address.contains(".bmp"_L1)) {
        if (const QImage image = readBmp(file); !image.isNull())
            return image;
        constexpr qsizetype heightAt = 22;
        if (file.size() >= heightAt + 4 && file[heightAt + 3] < 0)
            return {}; // stored from the top down, which nobody else in the class shows either
    }
    QBuffer buffer;
    buffer.setData(file);
    QImageReader reader(&buffer);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    // Drawings such as SVG can name further files to load.
    static const QList<QByteArray> pictures = {"png", "jpeg", "jpg", "gif", "bmp", "webp"};
    if (!pictures.contains(reader.format()))
        return {};
    QSize size = reader.size();
    while (qMax(size.width(), size.height()) > largestSide)
        size /= 2; // a photograph is read several times faster at a half or a quarter of its size
    if (size != reader.size())
        reader.setScaledSize(size);
    QImage image = reader.read();
    // What painting is fastest with: it is done again for each step of a drag.
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return image;
}

} // namespace

void PictureCache::load(const QString& address)
{
    const QUrl url = m_contentHost.isEmpty() ? QUrl(address) : m_contentHost.resolved(QUrl(address));
    const bool isWeb = url.scheme() == "http"_L1 || url.scheme() == "https"_L1;
    if (!isWeb || url.host().isEmpty() || m_loading[address].active())
        return;
    HttpRequest request;
    request.url = url;
    request.sizeLimit = largestFile;
    m_loading[address] = m_http.send(request, [this, address](const HttpReply& reply) {
        m_loading.erase(address);
        const QImage image = reply.ok() ? decode(address, reply.body) : QImage();
        if (image.isNull())
            return;
        m_pictures.insert(address, image);
        raise(PictureLoaded{address});
    });
}

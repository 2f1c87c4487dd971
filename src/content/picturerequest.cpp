#include "content/picturerequest.h"

#include <QBuffer>
#include <QImageReader>

namespace {

constexpr int largestSide = 2400; // a page of a tablet's width at its density; a scan has more

PictureRequest::Picture readPicture(const QByteArray& file)
{
    QBuffer buffer;
    buffer.setData(file);
    QImageReader reader(&buffer);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    // Drawings such as SVG can name further files to load.
    static const QList<QByteArray> pictures = {"png", "jpeg", "jpg", "gif", "bmp", "webp"};
    if (!pictures.contains(reader.format()))
        return {};
    const QSize size = reader.size();
    QSize wanted = size;
    while (qMax(wanted.width(), wanted.height()) > largestSide)
        wanted /= 2; // read several times faster at a half or a quarter of its size
    if (wanted != size)
        reader.setScaledSize(wanted);
    QImage image = reader.read();
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    const bool isTurned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    return {image, isTurned ? size.transposed() : size};
}

} // namespace

void PictureRequest::get(const QString& address, const RetryRule& rule, Done done)
{
    m_reading.reset();
    m_file.get(address, rule, [this, done = std::move(done)](const HttpReply& reply) {
        if (!reply.ok()) {
            done({});
            return;
        }
        const auto picture = std::make_shared<Picture>();
        m_reading = std::make_shared<char>();
        m_worker.run([picture, file = reply.body] { *picture = readPicture(file); },
                     [wanted = std::weak_ptr(m_reading), picture, done] {
                         if (!wanted.expired())
                             done(*picture);
                     });
    });
}

void PictureRequest::cancel()
{
    m_file.cancel();
    m_reading.reset();
}

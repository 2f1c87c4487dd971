#include "drawing/picturecache.h"

#include "drawing/bmp.h"

#include <QBuffer>
#include <QGuiApplication>
#include <QImageReader>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 largestFile = 16 << 20;
constexpr int largestSide = 3200;         // twice a board; photographs have more, and nobody sees it
constexpr qint64 mostPixels = 50'000'000; // of a file that must be unpacked whole to be made smaller

bool isEnough(QSize size, QSize wanted)
{
    return size.width() >= wanted.width() && size.height() >= wanted.height();
}

QSize half(QSize size) { return QSize(size.width() / 2, size.height() / 2).expandedTo({1, 1}); }

// Half as wide and high as often as it still is enough.
QSize reduced(QSize size, QSize enough)
{
    while (std::max(size.width(), size.height()) > largestSide ||
           (size != half(size) && isEnough(half(size), enough)))
        size = half(size);
    return size;
}

QImage reduced(const QImage& image, QSize size)
{
    return size == image.size() ? image : image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

QImage decode(const QString& address, const QByteArray& file, QSize enough)
{
    if (address.contains(".bmp"_L1)) {
        if (const QImage image = readBmp(file); !image.isNull())
            return reduced(image, reduced(image.size(), enough));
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
    const QSize whole = reader.size();
    if (!pictures.contains(reader.format()) ||
        (!reader.format().startsWith("jp") && qint64(whole.width()) * whole.height() > mostPixels))
        return {};
    if (whole.isValid() && reduced(whole, enough) != whole)
        reader.setScaledSize(reduced(whole, enough)); // photographs are read faster so
    QImage image = reader.read();
    // What painting is fastest with: it is done again for each step of a drag.
    image.convertTo(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32);
    return image;
}

} // namespace

PictureCache::PictureCache(HttpClient& http, QUrl contentHost, std::unique_ptr<Worker> worker, qint64 budget)
    : m_http(http), m_contentHost(std::move(contentHost)), m_worker(std::move(worker)), m_budget(budget)
{}

QImage PictureCache::find(const QString& address, QSizeF shown)
{
    const double dense = qGuiApp ? qGuiApp->devicePixelRatio() : 1;
    const QSize wanted = (shown * dense).toSize().expandedTo({1, 1});
    const auto found = m_pictures.find(address);
    if (found == m_pictures.end()) {
        load(address, wanted);
        return {};
    }
    std::vector<QImage>& sizes = found->sizes;
    if (!found->isLargest && !isEnough(sizes.front().size(), wanted))
        load(address, wanted);
    size_t i = 0;
    for (; reduced(sizes[i].size(), wanted) != sizes[i].size(); ++i) {
        if (i + 1 == sizes.size())
            sizes.push_back(reduced(sizes[i], half(sizes[i].size())));
    }
    return sizes[i];
}

void PictureCache::load(const QString& address, QSize enough)
{
    const QUrl url = m_contentHost.isEmpty() ? QUrl(address) : m_contentHost.resolved(QUrl(address));
    const bool isWeb = url.scheme() == "http"_L1 || url.scheme() == "https"_L1;
    if (!isWeb || url.host().isEmpty() || m_loading.contains(address))
        return;
    HttpRequest request;
    request.url = url;
    request.sizeLimit = largestFile;
    m_loading[address] = m_http.send(request, [this, address, enough](const HttpReply& reply) {
        if (!reply.ok()) {
            m_loading.erase(address);
            return;
        }
        const auto image = std::make_shared<QImage>();
        m_worker->run([=, file = reply.body] { *image = decode(address, file, enough); },
                      [=, this] {
                          m_loading.erase(address);
                          if (!image->isNull())
                              adopt(address, std::exchange(*image, {}), enough);
                      });
    });
}

void PictureCache::adopt(const QString& address, QImage image, QSize enough)
{
    m_pictures.remove(address);
    if (used() + image.sizeInBytes() > m_budget)
        forgetUnused();
    const qint64 room = m_budget - used();
    constexpr int smallest = 64;
    while (image.sizeInBytes() > room && std::min(image.width(), image.height()) > smallest)
        image = reduced(image, half(image.size()));
    m_pictures.insert(address, {{image}, !isEnough(image.size(), enough)});
    raise(PictureLoaded{address});
}

qint64 PictureCache::used() const
{
    qint64 bytes = 0;
    for (const Picture& picture : m_pictures) {
        for (const QImage& image : picture.sizes)
            bytes += image.sizeInBytes();
    }
    return bytes;
}

void PictureCache::forgetUnused()
{
    m_pictures.removeIf([](const auto& picture) {
        return std::all_of(picture->sizes.begin(), picture->sizes.end(),
                           [](const QImage& image) { return image.isDetached(); });
    });
}

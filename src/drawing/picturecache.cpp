#include "drawing/picturecache.h"

#include "drawing/picturefile.h"
#include "drawing/pictureparts.h"

#include <QGuiApplication>
#include <QtEndian>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using drawing::half;
using drawing::isEnough;
using drawing::reduced;

constexpr qint64 largestFile = 16 << 20;

QImage scaled(const QImage& image, QSize size)
{
    return size == image.size() ? image : image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

// Nobody else in the class shows a BMP file that is stored from the top down, or shorter than it says.
bool isShownToOthers(const QByteArray& bmp)
{
    constexpr qsizetype headers = 54;
    if (bmp.size() < headers)
        return false;
    const auto number = [&](qsizetype at) { return qint64(qFromLittleEndian<qint32>(bmp.constData() + at)); };
    const qint64 pixels = number(10), width = number(18), height = number(22), bits = uchar(bmp[28]);
    const qint64 row = (width * bits + 31) / 32 * 4;
    const bool isPacked = number(30) != 0;
    return width > 0 && height > 0 &&
           (isPacked || (row <= bmp.size() && pixels + row * height <= bmp.size()));
}

QImage decode(const QString& address, const QByteArray& file, QSize enough)
{
    const bool isBmp = address.contains(".bmp"_L1) && drawing::formatOf(file) == "bmp";
    return isBmp && !isShownToOthers(file) ? QImage() : drawing::readPicture(file, enough, enough).image;
}

} // namespace

PictureCache::PictureCache(Scheduler& scheduler, HttpClient& http, QUrl contentHost,
                           std::unique_ptr<Worker> worker, qint64 budget)
    : m_scheduler(scheduler), m_http(http), m_contentHost(std::move(contentHost)),
      m_worker(std::move(worker)), m_budget(budget)
{}

QUrl PictureCache::urlOf(const QString& address) const
{
    return m_contentHost.isEmpty() ? QUrl(address) : m_contentHost.resolved(QUrl(address));
}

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
            sizes.push_back(scaled(sizes[i], half(sizes[i].size())));
    }
    return sizes[i];
}

void PictureCache::load(const QString& address, QSize enough)
{
    const QUrl url = urlOf(address);
    const bool isWeb = url.scheme() == "http"_L1 || url.scheme() == "https"_L1;
    const auto failure = m_failed.find(address);
    const bool isTooSoon = failure != m_failed.end() && failure->second.again.active();
    if (!isWeb || url.host().isEmpty() || isTooSoon || m_loading.contains(address))
        return;
    m_loading[address] = {url.host(), enough};
    if (const QByteArray file = m_pictures.value(address).file; !file.isEmpty()) {
        m_loading[address].isWaiting = false;
        read(address, file, enough);
        return;
    }
    m_waiting.append(address);
    loadNext();
}

// The newest goes first: it is what people look at.
void PictureCache::loadNext()
{
    for (qsizetype i = m_waiting.size() - 1; i >= 0; --i) {
        Load& load = m_loading[m_waiting[i]];
        if (hasRoomFor(load.host))
            fetch(m_waiting.takeAt(i), load);
    }
}

// Files that have come lie in memory until the worker reads them, so only a few are asked for at once. A host
// that takes long keeps nobody waiting but its own pictures.
bool PictureCache::hasRoomFor(const QString& host) const
{
    constexpr qsizetype atOnce = 6, perHost = 3;
    const auto sameHost = std::count_if(m_loading.begin(), m_loading.end(), [&](const auto& each) {
        return !each.second.isWaiting && each.second.host == host;
    });
    return sameHost < perHost && qsizetype(m_loading.size()) - m_waiting.size() - m_slow.size() < atOnce;
}

void PictureCache::fetch(const QString& address, Load& load)
{
    constexpr auto usual = 10s;
    HttpRequest request;
    request.url = urlOf(address);
    request.sizeLimit = largestFile;
    load.isWaiting = false;
    load.longer = m_scheduler.after(usual, [this, address] { takesLonger(address); });
    load.call = m_http.send(request, [this, address, enough = load.enough](const HttpReply& reply) {
        const bool mayCome = reply.outcome == HttpReply::Answered || reply.outcome == HttpReply::NoAnswer ||
                             reply.outcome == HttpReply::TimedOut;
        if (reply.ok())
            read(address, reply.body, enough);
        else
            fail(address, mayCome);
    });
}

void PictureCache::takesLonger(const QString& address)
{
    constexpr qsizetype mostSlow = 12; // somebody may have placed a thousand that never come
    m_slow.append(address);
    if (m_slow.size() > mostSlow)
        fail(QString(m_slow.first()), true);
    else
        loadNext();
}

void PictureCache::fail(const QString& address, bool mayCome)
{
    Failure& failure = m_failed[address];
    failure.again = m_scheduler.after(failure.pause.next(), [this, address, mayCome] {
        if (mayCome)
            raise(PictureLoaded{address});
    });
    leave(address);
}

void PictureCache::read(const QString& address, const QByteArray& file, QSize enough)
{
    m_loading[address].longer.cancel();
    const auto image = std::make_shared<QImage>();
    m_worker->run([=] { *image = decode(address, file, enough); },
                  [=, this] {
                      if (image->isNull()) {
                          fail(address, false);
                          return;
                      }
                      m_failed.erase(address);
                      leave(address);
                      adopt(address, std::exchange(*image, {}), file, enough);
                  });
}

void PictureCache::leave(const QString& address)
{
    m_slow.removeOne(address);
    m_loading.erase(address);
    loadNext();
}

void PictureCache::adopt(const QString& address, QImage image, const QByteArray& file, QSize enough)
{
    m_pictures.remove(address);
    if (used() + image.sizeInBytes() > m_budget)
        forgetUnused();
    const qint64 room = m_budget - used();
    constexpr int smallest = 64;
    while (image.sizeInBytes() > room && std::min(image.width(), image.height()) > smallest)
        image = scaled(image, half(image.size()));
    constexpr qsizetype largestKept = 1 << 20;
    const bool isLargest = !isEnough(image.size(), enough);
    const bool keepsFile = !isLargest && file.size() <= largestKept;
    m_pictures.insert(address, {{image}, isLargest, keepsFile ? file : QByteArray()});
    raise(PictureLoaded{address});
}

qint64 PictureCache::used() const
{
    qint64 bytes = 0;
    for (const Picture& picture : m_pictures) {
        bytes += picture.file.size();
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

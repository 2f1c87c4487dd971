#pragma once

#include "base/events.h"
#include "base/growingpause.h"
#include "base/worker.h"
#include "net/http.h"

#include <QImage>
#include <map>

// A picture has arrived, or a sharper one, or it is time to look for it once more: ask for it again.
struct PictureLoaded
{
    static constexpr auto name = "pictureLoaded";
    QString address;
};

// The pictures that lie on the boards of a class, by the address that their records tell. Anybody in the
// class can write an address, so only web addresses are followed and only pictures read, and together they
// keep within a budget: what nobody shows goes first, and then the newest ones become coarser.
class PictureCache final : public EventTarget
{
public:
    // Addresses without a host are looked for on the content host, if there is one.
    PictureCache(Scheduler& scheduler, HttpClient& http, QUrl contentHost, std::unique_ptr<Worker> worker,
                 qint64 budget = 192 << 20); // bytes

    // As large as it is shown, or up to twice as large, so that it stays sharp. Null when it has not come
    // yet; then, and when the one that is here is too small, it is loaded and PictureLoaded tells. One that
    // can't be had is looked for again, less and less often, for as long as somebody asks when it tells.
    QImage find(const QString& address, QSizeF shown);

private:
    struct Picture
    {
        std::vector<QImage> sizes; // from the largest, each half as wide as the one before
        bool isLargest = false;    // the file has no more, or there is no room for more
        QByteArray file;           // kept for a larger one, unless it is large itself
    };
    struct Load
    {
        QString host;
        QSize enough;
        bool isWaiting = true;
        HttpCall call; // none any more while the file is read
        Timer longer;
    };
    struct Failure
    {
        GrowingPause pause{2s, 1min}; // their hosts are anybody's
        Timer again;
    };
    QUrl urlOf(const QString& address) const;
    void load(const QString& address, QSize enough);
    void loadNext();
    bool hasRoomFor(const QString& host) const;
    void fetch(const QString& address, Load& load);
    void takesLonger(const QString& address);
    void fail(const QString& address, bool mayCome);
    void read(const QString& address, const QByteArray& file, QSize enough);
    void leave(const QString& address);
    void adopt(const QString& address, QImage image, const QByteArray& file, QSize enough);
    qint64 used() const;
    void forgetUnused();

    Scheduler& m_scheduler;
    HttpClient& m_http;
    QUrl m_contentHost;
    std::unique_ptr<Worker> m_worker;
    qint64 m_budget;
    QHash<QString, Picture> m_pictures;
    std::map<QString, Load> m_loading;
    QStringList m_waiting;
    QStringList m_slow; // of those that are loading
    std::map<QString, Failure> m_failed;
};

#pragma once

#include "base/events.h"
#include "net/http.h"

#include <QImage>
#include <map>

// A picture has arrived and can be found in the cache from now on.
struct PictureLoaded
{
    static constexpr auto name = "pictureLoaded";
    QString address;
};

// The pictures that lie on the boards of a class, by the address that their records tell. Anybody in the
// class can write an address, so only web addresses are followed and only pictures read.
class PictureCache final : public EventTarget
{
public:
    // Addresses without a host are looked for on the content host, if there is one.
    PictureCache(HttpClient& http, QUrl contentHost) : m_http(http), m_contentHost(std::move(contentHost)) {}

    QImage find(const QString& address) const { return m_pictures.value(address); } // null when not here
    void load(const QString& address); // raises PictureLoaded later, or nothing when it fails

private:
    HttpClient& m_http;
    QUrl m_contentHost;
    QHash<QString, QImage> m_pictures;
    std::map<QString, HttpCall> m_loading;
};

#pragma once

#include "mediaplayer/display/listcomponent.h"
#include "net/http.h"

namespace mediaplayer {

// The films and sounds of the account, as the content service lists them.
class MediaLibrary
{
public:
    explicit MediaLibrary(HttpClient& http) : m_http(http) {}
    void load(const QUrl& service);

    std::function<void(const QStringList& types, const MediaFiles& files)> onLoaded;
    std::function<void()> onFailed;

private:
    void read(const QByteArray& reply) const;

    HttpClient& m_http;
    HttpCall m_call;
};

} // namespace mediaplayer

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

    std::function<void(const std::optional<MediaList>& films)> onAnswer; // nothing: it failed

private:
    HttpClient& m_http;
    HttpCall m_call;
};

} // namespace mediaplayer

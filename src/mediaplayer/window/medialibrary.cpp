#include "mediaplayer/window/medialibrary.h"

#include "base/writing.h"
#include "net/xml.h"

namespace mediaplayer {

namespace {

// The service also lists what it has with an error.
std::optional<MediaList> read(const HttpReply& reply)
{
    const auto document = XmlNode::read(reply.body);
    if (!document)
        return std::nullopt;
    MediaList list; // each type as it was written first
    for (const XmlNode& file : document->children("content")) {
        const QString type = file.child("type").text();
        if (!list.types.contains(type, Qt::CaseInsensitive))
            list.types.append(type);
        list.files[type.toLower()].push_back(
            {readName(file.child("label").text()), file.child("path").text(), type});
    }
    return reply.ok() || !list.types.isEmpty() ? std::optional(list) : std::nullopt;
}

} // namespace

void MediaLibrary::load(const QUrl& service)
{
    m_call = m_http.send({.method = HttpRequest::Post, .url = service, .changesNothing = true},
                         [this](const HttpReply& reply) { onAnswer(read(reply)); });
}

} // namespace mediaplayer

#include "mediaplayer/window/medialibrary.h"

#include "net/xml.h"

namespace mediaplayer {

void MediaLibrary::load(const QUrl& service)
{
    m_call = m_http.send({.method = HttpRequest::Post, .url = service}, [this](const HttpReply& reply) {
        if (reply.body.isEmpty())
            onFailed();
        else
            read(reply.body); // the service also lists what it has with an error
    });
}

void MediaLibrary::read(const QByteArray& reply) const
{
    const auto document = XmlNode::read(reply);
    if (!document)
        return;
    QStringList types; // each as it was written first
    MediaFiles files;
    for (const XmlNode& file : document->children("content")) {
        const QString type = file.child("type").text();
        if (!types.contains(type, Qt::CaseInsensitive))
            types.append(type);
        files[type.toLower()].push_back({file.child("label").text(), file.child("path").text(), type});
    }
    if (!types.isEmpty())
        onLoaded(types, files);
}

} // namespace mediaplayer

#include "recording/screen/recordingloader.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

void RecordingLoader::load(const QString& location, const QString& id)
{
    m_location = location;
    m_id = id;
    loadConfiguration();
}

void RecordingLoader::stop()
{
    m_call.cancel();
    m_again.cancel();
}

void RecordingLoader::loadConfiguration()
{
    ++m_configurationTries;
    const QString pastCaches = QString::number(m_playback.platform.scheduler.now().count());
    fetch(m_location + "/VCRecConfig1.0.xml?n="_L1 + pastCaches, [this](const XmlNode& document) {
        if (document) {
            m_playback.configuration = Configuration::read(document);
            loadResources();
        } else if (m_configurationTries < configurationTries) {
            m_again =
                m_playback.platform.scheduler.after(configurationPause, [this] { loadConfiguration(); });
        } else {
            raise<MainFileMissing>();
        }
    });
}

void RecordingLoader::loadResources()
{
    m_playback.address = m_playback.configuration.documents + m_id + "_Embed.xml"_L1;
    fetch(m_playback.address, [this](const XmlNode& document) {
        if (!document)
            return raise<MainFileMissing>();
        m_documents = Resource::readAll(document);
        std::erase_if(m_documents, [](const Resource& resource) { return resource.isPicture; });
        std::reverse(m_documents.begin(), m_documents.end());
        loadNext();
    });
}

void RecordingLoader::loadNext()
{
    if (m_documents.empty())
        return finish();
    const Resource next = std::move(m_documents.back());
    m_documents.pop_back();
    fetch(m_playback.configuration.documents + next.path, [this, name = next.name](const XmlNode& document) {
        const bool isEarlierChat = name.startsWith("chat_"_L1); // which tells its gaps itself
        if (!document && !isEarlierChat)
            return raise<OtherFileMissing>();
        m_playback.documents.insert(name, document);
        loadNext();
    });
}

void RecordingLoader::finish()
{
    const XmlNode session = m_playback.documents.value(u"session"_s);
    if (!session)
        return raise<OtherFileMissing>();
    m_playback.session = Session::read(session);
    // Who spoke on after the board was closed is heard to the end.
    const XmlNode streams = m_playback.documents.value(u"mediaSync"_s);
    m_playback.session.length = std::max(m_playback.session.length, readTime(streams.attribute("et")));
    raise<Loaded>();
}

void RecordingLoader::fetch(const QString& address, std::function<void(const XmlNode&)> done)
{
    HttpRequest request;
    request.url = QUrl(address);
    request.sizeLimit = 64 << 20; // hours of handwriting
    m_call = m_playback.platform.http.send(request, [done = std::move(done)](const HttpReply& reply) {
        const auto document = reply.ok() ? XmlNode::read(reply.body, XmlNode::Kept) : std::nullopt;
        done(document.value_or(XmlNode()));
    });
}

} // namespace recording

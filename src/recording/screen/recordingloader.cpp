#include "recording/screen/recordingloader.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

const QString session = u"session"_s, speakers = u"mediaSync"_s, earlierChat = u"chat_"_s;

XmlNode documentIn(const HttpReply& reply) // no node: it failed
{
    return reply.ok() ? XmlNode::read(reply.body, XmlNode::Kept).value_or(XmlNode()) : XmlNode();
}

// Beside what every document begins with.
bool isEmpty(const HttpReply& reply)
{
    const QByteArray text = reply.body.trimmed();
    return reply.ok() && (text.isEmpty() || (text.startsWith("<?xml") && text.endsWith("?>")));
}

} // namespace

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
    fetch(m_location + "/VCRecConfig1.0.xml?n="_L1 + pastCaches, [this](const HttpReply& reply) {
        if (const XmlNode document = documentIn(reply)) {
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
    fetch(m_playback.address, [this](const HttpReply& reply) {
        const XmlNode document = documentIn(reply);
        if (!document)
            return raise<MainFileMissing>();
        m_documents = Resource::readAll(document);
        std::erase_if(m_documents, [](const Resource& resource) { return resource.isPicture; });
        std::reverse(m_documents.begin(), m_documents.end());
        std::stable_partition(m_documents.begin(), m_documents.end(),
                              [](const Resource& resource) { return resource.name != session; });
        loadNext();
    });
}

// The session, which comes first, tells what else belongs to it. Lists also name films, notes and others.
bool RecordingLoader::isNeeded(const QString& document) const
{
    const std::vector<Tab>& tabs = m_playback.session.tabs;
    return document == session || document == speakers || document.startsWith(earlierChat) ||
           std::any_of(tabs.begin(), tabs.end(),
                       [&](const Tab& tab) { return tab.previousContent == document; });
}

void RecordingLoader::loadNext()
{
    while (!m_documents.empty() && !isNeeded(m_documents.back().name))
        m_documents.pop_back();
    if (m_documents.empty())
        return finish();
    const Resource next = std::move(m_documents.back());
    m_documents.pop_back();
    fetch(m_playback.configuration.documents + next.path,
          [this, name = next.name](const HttpReply& reply) { take(name, reply); });
}

// Where nobody spoke, or nothing lay on a board before, a document may be named that holds nothing.
void RecordingLoader::take(const QString& name, const HttpReply& reply)
{
    const bool holdsNothing = name != session && isEmpty(reply);
    const XmlNode document = holdsNothing ? *XmlNode::read("<r/>") : documentIn(reply);
    if (!document && !name.startsWith(earlierChat)) // which tells its gaps itself
        return raise<OtherFileMissing>();
    m_playback.documents.insert(name, document);
    if (name == session)
        m_playback.session = Session::read(document);
    loadNext();
}

void RecordingLoader::finish()
{
    if (!m_playback.documents.contains(session))
        return raise<OtherFileMissing>();
    // Who spoke on after the board was closed is heard to the end.
    const XmlNode streams = m_playback.documents.value(speakers);
    m_playback.session.length = std::max(m_playback.session.length, readTime(streams.attribute("et")));
    raise<Loaded>();
}

void RecordingLoader::fetch(const QString& address, HttpClient::Done done)
{
    HttpRequest request;
    request.url = QUrl(address);
    request.sizeLimit = 64 << 20; // hours of handwriting
    m_loaded.clear();
    request.onPart = [this](const QByteArray& part, qint64) {
        m_loaded += part;
        raise<MoreLoaded>();
    };
    m_call = m_playback.platform.http.send(request, [this, done = std::move(done)](HttpReply reply) {
        reply.body.prepend(std::exchange(m_loaded, {}));
        if (reply.outcome == HttpReply::Answered)
            raise<MoreLoaded>();
        done(reply);
    });
}

} // namespace recording

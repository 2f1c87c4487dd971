#include "session/streamlist.h"

#include "session/events.h"
#include "session/p2pconnection.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

StreamList::StreamList(const LayerContext& context) : m_context(context)
{
    m_context.calls.take(u"ListenAllStreams"_s, this, &StreamList::ListenAllStreams);
    m_context.calls.take(u"ReceiveStream"_s, this, &StreamList::ReceiveStream);
}

void StreamList::ListenAllStreams(const ValueList& streams, const Value&, const Value& userId)
{
    if (!m_context.isOwnId(userId))
        return;
    for (const auto& stream : streams) {
        const Record entry = stream.toRecord();
        ReceiveStream(entry.text(u"stream"), entry.text(u"streamType"), entry);
    }
    m_context.layer.raise(session::AllStreamsListed{});
}

void StreamList::ReceiveStream(const QString&, const QString& type, const Record& stream)
{
    if (m_context.isOwnId(stream.value(u"userID")))
        return;
    if (isConnected(m_context.info.P2PConnection))
        m_context.info.P2PConnection->maxPeerConnections = 2;
    // A missing status says that there is nothing to play.
    const ControlRecord told(stream);
    const auto runs = [&](Medium medium) {
        return told.tellsState(medium) && told.state(medium) != ControlRecord::Off;
    };
    const bool isVideo = ControlRecord::mediumOf(type) == Medium::Picture;
    const bool isSeen = isVideo && runs(Medium::Picture);
    if (!isSeen && runs(Medium::Voice))
        m_context.layer.raise(session::AudioReceive{stream});
    else if (isSeen || (isVideo && told.state(Medium::Picture) == ControlRecord::Off))
        m_context.layer.raise(session::VideoReceive{stream});
}

/*
 * Deals with the end of the peer-to-peer group from both sides: a client whose group closes tells
 * the server which voice stream it was sending, and one that hears this of another user raises
 * P2pUserDisconnect.
 */
#include "session/peervoices.h"

#include "session/events.h"
#include "session/p2pconnection.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

PeerVoices::PeerVoices(const LayerContext& context) : m_context(context)
{
    m_context.calls.take(u"p2pUserDisconnectInfoFromServer"_s, this,
                         &PeerVoices::p2pUserDisconnectInfoFromServer);
    m_context.layer.on<session::LayoutStartLoading>(m_life, [this] { listenToGroup(); });
}

void PeerVoices::listenToGroup()
{
    // onClosed() first drops the handler registered under m_life, so repeated layout loads with
    // the same group leave just one.
    if (auto* const group = m_context.info.P2PConnection)
        group->onClosed(m_life, [this] { tellOthers(); });
}

void PeerVoices::tellOthers()
{
    const ControlRecord& own = m_context.fields.audioVideoGlobalObj;
    if (own.may(Medium::Voice) && own.sends(Medium::Voice))
        m_context.callMain(u"p2pDisconnect"_s, {own.streamName(), m_context.info.UserID});
}

void PeerVoices::p2pUserDisconnectInfoFromServer(const QString& streamName, const Value& userId)
{
    if (!m_context.isOwnId(userId) && isConnected(m_context.info.P2PConnection))
        m_context.layer.raise(session::P2pUserDisconnect{streamName, userId.toInt()});
}

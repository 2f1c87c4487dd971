#include "session/pollsharing.h"

#include "session/events.h"

using namespace Qt::StringLiterals;

void PollSharing::createPollSharedObject()
{
    auto* connection = m_context.main();
    if (m_object || !connection)
        return;
    m_object = connection->sharedObject(u"rec_poll"_s);
    m_object->onSync = [this](const rtmp::Sync&) { read(); };
}

void PollSharing::read()
{
    bool& shared = m_context.fields.isPollResultPublishedToAtt;
    const bool wasShared = shared;
    const Value slot = m_object->value(u"pblRsltToAtt"_s);
    if (sameId(slot, 1))
        shared = true;
    else if (sameId(slot, 0))
        shared = false;
    if (!std::exchange(m_isFirst, false) && shared)
        m_context.layer.raise(session::PollResultSharedWithAtt{!wasShared});
}

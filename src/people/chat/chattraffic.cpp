#include "people/chat/chattraffic.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace people {

ChatTraffic::ChatTraffic(ClassLink& link)
    : m_link(link), m_public(link, u"rec_chatall"_s), m_private(link, u"private_all"_s)
{
    for (ChatChannel* channel : {&m_public, &m_private}) {
        channel->onHistory = [this, channel](const std::vector<ChatRecord>& records) {
            onHistory({records, channel == &m_private});
        };
        channel->onRecord = [this](const ChatRecord& record) { onRecord(record); };
    }
    m_private.concerns = [this](const QString& slot) {
        const QString own = QString::number(m_link.userId());
        return slot == ChatChannel::statusSlot || slot.section(u'_', 0, 0) == own ||
               slot.section(u'_', 1, 1) == own;
    };
}

void ChatTraffic::open()
{
    m_public.open();
    m_private.open();
}

void ChatTraffic::close()
{
    m_public.close();
    m_private.close();
}

bool ChatTraffic::createChatFso(const ChatRecord& record)
{
    const QString text = record.text();
    const QString method = u"ChatManager.vantel7_0."_s;
    const bool isGroup = record.isForGroup();
    const bool isSent = !record.isPrivate() ? m_link.call(method + "SendChat"_L1, {text, record.type})
                        : isGroup           ? m_link.call(method + "SendGroupChat"_L1, {text, record.type})
                                            : m_link.call(method + "SendPrivateChat"_L1,
                                                          {text, record.senderId, record.receiverId, record.type});
    if (!isSent)
        return false;
    if (record.isPrivate())
        m_link.log(isGroup ? 2100 : 2101, {delimited::plain(record.senderName)});
    m_link.countChat(text.size() + 1);
    return true;
}

} // namespace people

#include "people/chat/chattraffic.h"

#include "base/delimited.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace people {

namespace {

bool isPrivate(const ChatRecord& record) { return record.receiverId != ChatRecord::everybody; }
bool isSame(const ChatRecord& a, const ChatRecord& b)
{
    return a.markup == b.markup && a.receiverId == b.receiverId;
}

} // namespace

ChatTraffic::ChatTraffic(ClassLink& link)
    : m_link(link), m_public(link, u"rec_chatall"_s), m_private(link, u"private_all"_s)
{
    for (ChatChannel* channel : {&m_public, &m_private}) {
        channel->onHistory = [this, channel](std::vector<ChatRecord> records, double known) {
            settle({std::move(records), channel == &m_private, known});
        };
        channel->onRecord = [this](const ChatRecord& record) {
            const auto own = std::find_if(m_sent.begin(), m_sent.end(),
                                          [&](const ChatRecord& sent) { return isSame(sent, record); });
            if (own != m_sent.end() && record.isFrom(m_link.userId()))
                m_sent.erase(own);
            onRecord(record);
        };
    }
    m_private.concerns = [this](const QString& slot) {
        const QString own = QString::number(m_link.userId());
        return slot == "status"_L1 || slot.section(u'_', 0, 0) == own || slot.section(u'_', 1, 1) == own;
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

// What was on its way when the connection was lost has reached the server or not. Only the history tells.
void ChatTraffic::settle(const History& history)
{
    std::deque<ChatRecord> open;
    const auto belongs = [&](const ChatRecord& sent) { return isPrivate(sent) == history.isPrivate; };
    std::copy_if(m_sent.begin(), m_sent.end(), std::back_inserter(open), belongs);
    std::erase_if(m_sent, belongs);
    for (const ChatRecord& record : history.records) {
        const auto arrived = std::find_if(open.begin(), open.end(),
                                          [&](const ChatRecord& sent) { return isSame(sent, record); });
        if (arrived != open.end() && record.timeStamp > history.known && record.isFrom(m_link.userId()))
            open.erase(arrived);
    }
    onHistory(history);
    for (const ChatRecord& record : open) {
        send(record);
        onSentAgain(record);
    }
}

bool ChatTraffic::createChatFso(const ChatRecord& record)
{
    // Before the history is here, nobody could tell a new record from an old one.
    if (!m_public.isCurrent() || !m_private.isCurrent())
        return false;
    return send(record);
}

bool ChatTraffic::send(const ChatRecord& record)
{
    const QString text = record.text();
    const QString method = u"ChatManager.vantel7_0."_s;
    const bool isGroup = record.isForGroup();
    const bool isSent = !isPrivate(record) ? m_link.call(method + "SendChat"_L1, {text, record.type})
                        : isGroup          ? m_link.call(method + "SendGroupChat"_L1, {text, record.type})
                                           : m_link.call(method + "SendPrivateChat"_L1,
                                                         {text, record.senderId, record.receiverId, record.type});
    if (!isSent)
        return false;
    if (isPrivate(record))
        m_link.log(isGroup ? 2100 : 2101, {delimited::plain(record.senderName)});
    m_link.countChat(text.size() + 1);
    if (record.isMessage())
        m_sent.push_back(record);
    return true;
}

} // namespace people

#include "people/chat/chatcontainer.h"

#include "base/writing.h"
#include "people/chat/chatmarkup.h"

#include <algorithm>
#include <ranges>

using namespace Qt::StringLiterals;

namespace people {

ChatContainer::ChatContainer(std::unique_ptr<ClassLink> link, Scheduler& scheduler, TextOf textOf)
    : m_link(std::move(link)), m_scheduler(scheduler), m_textOf(std::move(textOf)),
      m_receiverName(m_textOf(u"chatEverybody"_s))
{
    m_traffic.onHistory = [this](const ChatTraffic::History& history) { readHistory(history); };
    m_traffic.onRecord = [this](const ChatRecord& record) { readRecord(record); };
    m_receivers.talks = [this] { return privateTalks(); };
}

QUrl ChatContainer::view() const { return QUrl(u"qrc:/Classroom/Chat/ChatView.qml"_s); }

QUrl ChatContainer::titleView() const { return QUrl(u"qrc:/Classroom/Chat/ChatTitle.qml"_s); }

void ChatContainer::joined()
{
    for (const auto& [key, conversation] : m_conversations)
        conversation->joined(key == ChatRecord::everybody);
    m_receivers.close();
    m_receiversShown = false;
    m_isLoading = true;
    m_traffic.open();
    emit changed();
    emit conversationChanged(); // the server may have given this user another id
}

void ChatContainer::readHistory(const ChatTraffic::History& history)
{
    std::map<QString, std::vector<ChatMessage>> messages;
    bool allowed = allowAttendeeChat;
    for (const ChatRecord& record : history.records) {
        if (record.isMessage() && record.isPrivate() && !record.isNew)
            continue; // it still stands there: some servers keep only the last words of two people
        if (record.isMessage())
            messages[placeOf(record)].emplace_back(record, isOwn(record));
        else if (record.type == "e"_L1 || (record.type == "te"_L1 && !history.isPrivate))
            allowed = true;
        else if (record.type == "d"_L1 || (record.type == "td"_L1 && !history.isPrivate))
            allowed = false;
    }
    if (std::ranges::any_of(history.records, [&](const ChatRecord& record) {
            return record.isMessage() && !record.isPrivate() && record.isNew && !isOwn(record);
        }))
        conversationOf(ChatRecord::everybody).isUnread = true;
    for (auto& [key, said] : messages)
        conversationOf(key).addHistory(std::move(said));
    look();
    setAllowed(allowed);
    sendWaiting(history.isPrivate);
    if (!history.isPrivate) {
        m_isLoading = false;
        emit changed();
        return;
    }
    tellWhatIsUnread(history.records);
}

// Private words that were written while this user was away.
void ChatContainer::tellWhatIsUnread(const std::vector<ChatRecord>& history)
{
    std::vector<const ChatRecord*> unread;
    QHash<QString, QString> lastRead; // by partner
    QSet<QString> readUpToHere;
    for (const ChatRecord& record : history | std::views::reverse) {
        const QString& partner = record.senderId;
        if (!record.isMessage() || isOwn(record) || !record.isNew || readUpToHere.contains(partner))
            continue;
        if (!lastRead.contains(partner))
            lastRead.insert(partner, m_link->lastRead(partner));
        if (const QString last = lastRead.value(partner); !last.isEmpty() && last == record.identity())
            readUpToHere.insert(partner);
        else
            unread.push_back(&record);
    }
    for (const ChatRecord* record : unread | std::views::reverse)
        tell(*record);
}

void ChatContainer::readRecord(const ChatRecord& record)
{
    if (record.type == "e"_L1 || record.type == "d"_L1)
        setAllowed(record.type == "e"_L1);
    if (!record.isMessage())
        return;
    Conversation& conversation = conversationOf(placeOf(record));
    if (isOwn(record)) {
        conversation.confirm(record);
        return;
    }
    conversation.add({record, false});
    tell(record);
}

// The window is about everybody most of the time: words for this user alone would go unseen.
void ChatContainer::tell(const ChatRecord& message)
{
    if (message.isPrivate()) {
        Conversation& conversation = conversationOf(placeOf(message));
        conversation.isUnread = true;
        look();
        if (conversation.isUnread) // and doesn't stand before him anyway
            show(isolated(message.senderName) + u' ' + m_textOf(u"DVSendingMsgs"_s), message.senderId);
    } else {
        conversationOf(ChatRecord::everybody).isUnread = true;
        look();
    }
    raise<ChatMessageRecieved>();
}

void ChatContainer::sendText()
{
    if (!canSend()) {
        setDraft({});
        return;
    }
    const ChatRecord record{.senderId = ownId(),
                            .senderName = m_link->userName(),
                            .markup = markupOf(draft()),
                            .receiverId = m_receiver,
                            .timeOfMessage = u"sent from PDA"_s};
    // What was lost on the way goes first, once the history shows that it was.
    const bool isNext = !conversation()->hasUnsent();
    if (!m_traffic.isOpen() || (isNext && !m_traffic.createChatFso(record))) {
        show(m_textOf(u"chatOffline"_s));
        return;
    }
    addWaiting(record, isNext);
    setDraft({});
}

void ChatContainer::addWaiting(const ChatRecord& record, bool isSent)
{
    ChatMessage message(record, true);
    message.isSent = isSent;
    message.state = ChatMessage::Sending;
    conversationOf(record.conversation()).addWaiting(std::move(message));
    expectAnswer();
}

void ChatContainer::expectAnswer()
{
    m_lateness = m_scheduler.after(10s, [this] { setWaiting(ChatMessage::Late); });
}

// Whatever the new connection's history lacks has been lost on the way.
void ChatContainer::sendWaiting(bool isPrivate)
{
    for (const auto& [key, conversation] : m_conversations) {
        if ((key != ChatRecord::everybody) != isPrivate)
            continue;
        conversation->setWaiting(ChatMessage::Sending);
        for (ChatRecord record : conversation->takeUnsent()) {
            record.senderId = ownId();
            m_traffic.createChatFso(record);
        }
    }
    expectAnswer();
}

void ChatContainer::setWaiting(ChatMessage::State state)
{
    for (const auto& [key, conversation] : m_conversations)
        conversation->setWaiting(state);
}

void ChatContainer::switchAttendeeChat()
{
    m_link->log(2107, {QString()});
    const ChatRecord record{
        .senderId = ownId(), .senderName = m_link->userName(), .type = allowAttendeeChat ? u"d"_s : u"e"_s};
    if (m_traffic.createChatFso(record))
        setAllowed(!allowAttendeeChat);
    else
        show(m_textOf(u"chatOffline"_s));
}

void ChatContainer::setAllowed(bool allowed)
{
    allowAttendeeChat = allowed;
    updateInput();
}

void ChatContainer::setBlocked(bool blocked)
{
    m_isBlocked = blocked;
    updateInput();
}

// Whoever has a conversation open reads what comes in.
void ChatContainer::look()
{
    if (m_isShown) {
        conversation()->isUnread = false;
        if (const QString newest = conversation()->newestOfOthers();
            m_receiver != ChatRecord::everybody && !newest.isEmpty())
            m_link->setLastRead(m_receiver, newest);
    }
    m_receivers.update();
    emit unreadChanged();
}

std::vector<const Conversation*> ChatContainer::privateTalks() const
{
    std::vector<const Conversation*> found;
    for (const auto& [key, conversation] : m_conversations) {
        const QString& partner = conversation->partnerId;
        if (!partner.isEmpty() && key == ChatRecord::getKeyForConversation(ownId(), partner) &&
            !conversation->messages().empty())
            found.push_back(conversation.get());
    }
    return found;
}

int ChatContainer::unread() const
{
    const auto all = privateTalks();
    return int(std::ranges::count(all, true, &Conversation::isUnread)) + isClassUnread();
}

// The small window is always about the class.
bool ChatContainer::isClassUnread() const
{
    const auto talk = m_conversations.find(ChatRecord::everybody);
    return m_receiver != ChatRecord::everybody && talk != m_conversations.end() && talk->second->isUnread;
}

void ChatContainer::setShown(bool shown)
{
    m_isShown = shown;
    look();
    letNoticeGo();
}

void ChatContainer::updateInput()
{
    if (isClosed()) { // what is on its way now comes too late
        setDraft({});
        setWaiting(ChatMessage::Refused);
    }
    emit changed();
}

void ChatContainer::setDraft(const QString& text)
{
    QString shortened = text.left(longestMessage);
    if (text.size() > longestMessage && shortened.back().isHighSurrogate())
        shortened.chop(1);
    conversation()->draft = shortened;
    emit draftChanged();
}

void ChatContainer::setMaximized(bool maximized)
{
    m_isMaximized = maximized;
    m_receiversShown = false;
    if (m_receiver != ChatRecord::everybody)
        emit writerInterrupted();
    chooseEverybody();
    emit changed();
}

void ChatContainer::showReceiverList()
{
    m_receiversShown = !m_receiversShown;
    if (m_receiversShown)
        m_receivers.open(m_link->participants(), isPresenter());
    else
        m_receivers.close();
    emit changed();
}

void ChatContainer::chooseEverybody() { chooseReceiver(ChatRecord::everybody, m_textOf(u"chatEverybody"_s)); }

void ChatContainer::chooseReceiver(const QString& id, const QString& name)
{
    if (id != m_receiver)
        emit receiverChanges();
    m_receiver = id;
    m_receiverName = name.simplified(); // it stands in one line
    if (id != ChatRecord::everybody) {
        conversation()->partnerId = id;
        conversation()->partnerName = name;
    }
    if (id == m_noticeWriter) {
        m_hideNotice.cancel();
        show({});
    }
    look();
    if (m_receiversShown)
        showReceiverList();
    emit conversationChanged();
    conversation()->showNewest(); // once it is on view, which goes there
    emit draftChanged();
}

void ChatContainer::openPrivate()
{
    if (!m_isMaximized)
        onRoomWanted();
}

void ChatContainer::openNotice()
{
    const Conversation& talk = conversationOf(ChatRecord::getKeyForConversation(ownId(), m_noticeWriter));
    openPrivate();
    chooseReceiver(talk.partnerId, talk.partnerName);
}

void ChatContainer::openUnread()
{
    std::vector<const Conversation*> unread = privateTalks();
    std::erase_if(unread, [](const Conversation* talk) { return !talk->isUnread; });
    openPrivate();
    if (unread.size() == 1)
        chooseReceiver(unread.front()->partnerId, unread.front()->partnerName);
    else
        showReceiverList();
}

void ChatContainer::showOlder()
{
    conversation()->showOlder();
    m_link->log(2102);
}

void ChatContainer::show(const QString& notice, const QString& writer)
{
    m_notice = notice;
    m_noticeWriter = writer;
    letNoticeGo();
    emit changed();
}

// Three seconds after the first of several notices, but not before somebody could read it.
void ChatContainer::letNoticeGo()
{
    if (m_notice.isEmpty() || !m_isShown || m_hideNotice.active())
        return;
    m_hideNotice = m_scheduler.after(3000ms, [this] {
        m_notice.clear();
        emit changed();
    });
}

// Groups are written to from other kinds of client. Here nobody could choose one, so that their words stand
// among those of whoever wrote them.
QString ChatContainer::placeOf(const ChatRecord& record) const
{
    return record.isForGroup() && !isOwn(record) ? ChatRecord::getKeyForConversation(ownId(), record.senderId)
                                                 : record.conversation();
}

Conversation& ChatContainer::conversationOf(const QString& key)
{
    auto& conversation = m_conversations[key];
    if (!conversation)
        conversation = std::make_unique<Conversation>();
    return *conversation;
}

} // namespace people

#pragma once

#include "people/chat/chatrecord.h"

#include <QAbstractListModel>
#include <QColor>
#include <QtQml/qqmlregistration.h>
#include <optional>

namespace people {

struct ChatMessage
{
    ChatMessage(ChatRecord said, bool own) : record(std::move(said)), isOwn(own) {}

    ChatRecord record;
    bool isOwn;
    const QString& chatMessage() const;                                // as people read it
    bool isBlank() const { return chatMessage().trimmed().isEmpty(); } // nobody could see it
    enum State {
        Said,
        Sending,
        Late,   // it comes through, or is sent again when the connection is back
        Refused // by the server, for good
    } state = Said;
    bool isWaiting() const { return state == Sending || state == Late; }
    bool isSent = true; // on this connection

private:
    mutable std::optional<QString> m_words; // once somebody has wanted them
};

// What was said to everybody, or between two people, in the order of the server. The own last words wait at
// the end until they have their place in it, also while the connection is lost. As a list for views it begins
// with the newest, and grows by a page.
class Conversation : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("part of the chat")
    Q_PROPERTY(bool hasOlder READ hasOlder NOTIFY pageChanged)
public:
    static constexpr int page = 30;

    void joined(bool isToldAgain); // whatever was said. What waits stays, and may have been lost on the way
    void addHistory(std::vector<ChatMessage> messages);
    void add(ChatMessage message);
    void addWaiting(ChatMessage message);
    void confirm(const ChatRecord& own);       // it came back from the server
    void setWaiting(ChatMessage::State state); // of all that the server hasn't refused
    bool hasUnsent() const;
    std::vector<ChatRecord> takeUnsent();
    QString newestOfOthers() const; // by which it is known again

    void showNewest();
    Q_INVOKABLE void showOlder();
    bool hasOlder() const { return m_first > 0; }
    const std::vector<ChatMessage>& messages() const { return m_messages; }

    QString draft;                  // typed and not sent
    QString partnerId, partnerName; // of two people, the other one
    bool isUnread = false;          // he has written since somebody looked here

    int rowCount(const QModelIndex& parent = {}) const override;
    QVariant data(const QModelIndex& index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void pageChanged();
    void newestShown(); // the list begins anew, or this user has written

private:
    void meet(const ChatMessage& message);
    qsizetype readPage(qsizetype end);
    void insert(qsizetype place, ChatMessage message);
    std::vector<ChatMessage>::iterator findUnsaid(const ChatRecord& own);
    void setState(qsizetype place, ChatMessage::State state);

    std::vector<ChatMessage> m_messages;
    qsizetype m_first = 0;   // the oldest one that is shown
    qsizetype m_waiting = 0; // at the end; what was refused stays where it is
};

} // namespace people

#pragma once

#include "classroom/windows.h"
#include "people/chat/chattraffic.h"
#include "people/chat/conversation.h"
#include "people/chat/receivers.h"

#include <map>

namespace people {

// The chat of a live class: one conversation at a time, with everybody or with one person.
class ChatContainer final : public QObject, public IChat
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes its chat")
    Q_PROPERTY(bool loading MEMBER m_isLoading NOTIFY changed)
    Q_PROPERTY(people::Conversation* conversation READ conversation NOTIFY conversationChanged)
    Q_PROPERTY(QString receiver MEMBER m_receiver NOTIFY conversationChanged)
    Q_PROPERTY(QString receiverName MEMBER m_receiverName NOTIFY conversationChanged)
    Q_PROPERTY(bool choosesReceiver MEMBER m_isMaximized NOTIFY changed) // there is room for it
    Q_PROPERTY(bool receiversShown MEMBER m_receiversShown NOTIFY changed)
    Q_PROPERTY(QAbstractItemModel* receivers READ receivers CONSTANT) // without "everybody"
    // People whose private words nobody has read yet, and the class, while a private conversation is open.
    Q_PROPERTY(int unread READ unread NOTIFY unreadChanged)
    Q_PROPERTY(bool classUnread READ isClassUnread NOTIFY unreadChanged)
    Q_PROPERTY(QString draft READ draft WRITE setDraft NOTIFY draftChanged)
    Q_PROPERTY(bool canSend READ canSend NOTIFY draftChanged)
    Q_PROPERTY(bool closed READ isClosed NOTIFY changed) // this user may only read
    Q_PROPERTY(bool presenter READ isPresenter NOTIFY changed)
    Q_PROPERTY(bool allowAttendeeChat MEMBER allowAttendeeChat NOTIFY changed)
    Q_PROPERTY(QString notice MEMBER m_notice NOTIFY changed)
    Q_PROPERTY(bool noticeOpens READ isOfPrivateWords NOTIFY changed) // the words that it tells of
public:
    static constexpr qsizetype longestMessage = 300;
    using TextOf = std::function<QString(const QString& key)>;

    ChatContainer(std::unique_ptr<ClassLink> link, Scheduler& scheduler, TextOf textOf);

    QUrl view() const override;
    QUrl titleView() const override;
    QObject* object() override { return this; }
    void joined() override;
    void connectionLost() override { m_traffic.close(); }
    void blockedByPresenterHandler() override { setBlocked(true); }
    void unBlockedByPresenterHandler() override { setBlocked(false); }
    void setMaximized(bool maximized); // either way it is about the whole class again
    void setShown(bool shown);         // another window may have taken the classroom for itself

    Q_INVOKABLE void sendText(); // what can't be sent stays in the input
    Q_INVOKABLE void switchAttendeeChat();
    Q_INVOKABLE void showReceiverList(); // or puts it away
    Q_INVOKABLE void chooseReceiver(const QString& id, const QString& name);
    Q_INVOKABLE void chooseEverybody();
    Q_INVOKABLE void openNotice();
    Q_INVOKABLE void openUnread(); // of several people, the list in which they stand first
    Q_INVOKABLE void showOlder();

    std::function<void()> onRoomWanted; // the small window is about the class alone

    bool allowAttendeeChat = true;
    Conversation* conversation()
    {
        return &conversationOf(ChatRecord::getKeyForConversation(ownId(), m_receiver));
    }
    QString draft() { return conversation()->draft; }
    void setDraft(const QString& text);

signals:
    void receiverChanges();   // in a moment: a word that is being composed is still for the one before
    void writerInterrupted(); // the same, and he didn't want it: he may be writing on
    void changed();
    void conversationChanged();
    void draftChanged();
    void unreadChanged();

private:
    void readHistory(const ChatTraffic::History& history);
    void readRecord(const ChatRecord& record);
    void tell(const ChatRecord& message); // that it came
    void tellWhatIsUnread(const std::vector<ChatRecord>& history);
    void addWaiting(const ChatRecord& record, bool isSent);
    void expectAnswer();
    void sendWaiting(bool isPrivate);
    void setWaiting(ChatMessage::State state);
    void look(); // at the conversation that is open

    void setAllowed(bool allowed);
    void setBlocked(bool blocked);
    void updateInput();
    void show(const QString& notice, const QString& writer = {});
    void openPrivate();
    void letNoticeGo();

    QString placeOf(const ChatRecord& record) const; // the conversation in which it is read
    Conversation& conversationOf(const QString& key);
    QAbstractItemModel* receivers() { return &m_receivers; }
    std::vector<const Conversation*> privateTalks() const;
    int unread() const;
    bool isClassUnread() const;
    bool isOfPrivateWords() const { return !m_noticeWriter.isEmpty(); }
    bool canSend() { return !draft().trimmed().isEmpty(); }
    bool isClosed() const { return m_isBlocked || (!allowAttendeeChat && !isPresenter()); }
    bool isPresenter() const { return m_link->isPresenter(); }
    QString ownId() const { return QString::number(m_link->userId()); }
    bool isOwn(const ChatRecord& record) const { return record.isFrom(m_link->userId()); }

    const std::unique_ptr<ClassLink> m_link;
    Scheduler& m_scheduler;
    const TextOf m_textOf;
    ChatTraffic m_traffic{*m_link};
    std::map<QString, std::unique_ptr<Conversation>> m_conversations; // by ChatRecord::conversation()
    Receivers m_receivers;
    QString m_receiver = ChatRecord::everybody;
    QString m_receiverName;
    QString m_notice, m_noticeWriter; // of private words: whose they are
    bool m_isLoading = true;
    bool m_isMaximized = false;
    bool m_receiversShown = false;
    bool m_isShown = true;
    bool m_isBlocked = false;
    Timer m_hideNotice, m_lateness;
};

// For the code that puts a class together.
std::unique_ptr<IChat> makeChat(const WindowContext& context);

} // namespace people

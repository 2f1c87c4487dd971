#include "people/chat/conversation.h"

#include "people/chat/chatmarkup.h"

#include <algorithm>
#include <ranges>

using namespace Qt::StringLiterals;

namespace people {

namespace {

enum Role { Sender = Qt::UserRole, Text, IsOwn, Ink, IsSending, IsLate, IsRefused };

// Other clients let people choose a colour, on paper of another one. Black is no choice, and empty here.
QString readable(const QString& fontColor)
{
    bool isNumber = false;
    QColor colour = QColor::fromRgb(fontColor.toUInt(&isNumber, 0) & 0xFFFFFF);
    if (!isNumber || colour == Qt::black)
        return {};
    if (colour.lightnessF() > 0.4F)
        colour.setHslF(colour.hslHueF(), colour.hslSaturationF(), 0.4F);
    return colour.name();
}

} // namespace

const QString& ChatMessage::chatMessage() const
{
    if (!m_words)
        m_words = convertIntoPlainText(record.markup);
    return *m_words;
}

void Conversation::joined(bool isToldAgain)
{
    const auto waiting = m_messages.end() - m_waiting;
    std::for_each(waiting, m_messages.end(), [](ChatMessage& message) { message.isSent = false; });
    if (!isToldAgain)
        return;
    beginResetModel();
    m_messages.erase(m_messages.begin(), waiting);
    m_first = 0;
    endResetModel();
    emit pageChanged();
}

// What was on its way when the connection was lost has reached the server or not. Only the history tells.
void Conversation::addHistory(std::vector<ChatMessage> messages)
{
    beginResetModel();
    for (const ChatMessage& message : messages) {
        meet(message);
        const auto arrived =
            message.isOwn && message.record.isNew ? findUnsaid(message.record) : m_messages.end();
        if (arrived == m_messages.end())
            continue;
        m_waiting -= arrived->isWaiting();
        m_messages.erase(arrived);
    }
    m_messages.insert(m_messages.end() - m_waiting, std::make_move_iterator(messages.begin()),
                      std::make_move_iterator(messages.end()));
    endResetModel();
    showNewest();
}

void Conversation::meet(const ChatMessage& message)
{
    if (message.isOwn)
        return;
    partnerId = message.record.senderId;
    partnerName = message.record.senderName;
}

void Conversation::add(ChatMessage message)
{
    meet(message);
    if (!message.isBlank())
        insert(qsizetype(m_messages.size()) - m_waiting, std::move(message));
}

void Conversation::addWaiting(ChatMessage message)
{
    ++m_waiting;
    insert(qsizetype(m_messages.size()), std::move(message));
    emit newestShown();
}

void Conversation::insert(qsizetype place, ChatMessage message)
{
    const int row = int(qsizetype(m_messages.size()) - place);
    if (place < m_first) {
        ++m_first;
        m_messages.insert(m_messages.begin() + place, std::move(message));
        return;
    }
    beginInsertRows({}, row, row);
    m_messages.insert(m_messages.begin() + place, std::move(message));
    endInsertRows();
}

// What was taken for refused comes back, too, from a server that lets it pass.
std::vector<ChatMessage>::iterator Conversation::findUnsaid(const ChatRecord& own)
{
    const auto isIt = [&](const ChatMessage& each) {
        return each.state != ChatMessage::Said && each.record.markup == own.markup &&
               each.record.receiverId == own.receiverId;
    };
    const auto waiting = std::find_if(m_messages.end() - m_waiting, m_messages.end(), isIt);
    return waiting != m_messages.end() ? waiting : std::find_if(m_messages.begin(), m_messages.end(), isIt);
}

// The server takes them in the order in which they were sent: what waits before the one that came back was
// refused.
void Conversation::confirm(const ChatRecord& own)
{
    auto found = findUnsaid(own);
    if (found == m_messages.end() && m_waiting == 0) { // the history had the same words
        add({own, true});
        return;
    }
    const auto first = m_messages.end() - m_waiting;
    if (found == m_messages.end())
        found = first; // the server has changed its words
    const qsizetype place = found - m_messages.begin();
    for (qsizetype refused = first - m_messages.begin(); refused < place; ++refused)
        setState(refused, ChatMessage::Refused);
    m_waiting = std::min(m_waiting, qsizetype(m_messages.size()) - place - 1);
    setState(place, ChatMessage::Said);
}

void Conversation::setWaiting(ChatMessage::State state)
{
    for (auto place = qsizetype(m_messages.size()) - m_waiting; place < qsizetype(m_messages.size()); ++place)
        setState(place, state);
    if (state == ChatMessage::Refused)
        m_waiting = 0;
}

bool Conversation::hasUnsent() const
{
    return std::any_of(m_messages.end() - m_waiting, m_messages.end(),
                       [](const ChatMessage& message) { return !message.isSent; });
}

std::vector<ChatRecord> Conversation::takeUnsent()
{
    std::vector<ChatRecord> records;
    for (auto message = m_messages.end() - m_waiting; message != m_messages.end(); ++message) {
        if (!std::exchange(message->isSent, true))
            records.push_back(message->record);
    }
    return records;
}

QString Conversation::newestOfOthers() const
{
    const auto found = std::ranges::find(m_messages | std::views::reverse, false, &ChatMessage::isOwn);
    return found == m_messages.rend() ? QString() : found->record.identity();
}

void Conversation::setState(qsizetype place, ChatMessage::State state)
{
    ChatMessage& message = m_messages[size_t(place)];
    if (std::exchange(message.state, state) == state || place < m_first)
        return;
    const QModelIndex changed = index(int(qsizetype(m_messages.size()) - 1 - place));
    emit dataChanged(changed, changed, {IsSending, IsLate, IsRefused});
}

// Whoever comes back to a class that has said much would wait for words that he never looks at. They are read
// with their page, and those that nobody could see are left out then. Gives where the page begins.
qsizetype Conversation::readPage(qsizetype end)
{
    constexpr qsizetype mostAtOnce = 10 * page;
    qsizetype first = end;
    for (int count = 0; first > 0 && end - first < mostAtOnce; --first) {
        if (!m_messages[size_t(first) - 1].isBlank() && ++count > page)
            break;
    }
    const auto last = m_messages.begin() + end;
    m_messages.erase(std::remove_if(m_messages.begin() + first, last,
                                    [](const ChatMessage& message) {
                                        return message.state == ChatMessage::Said && message.isBlank();
                                    }),
                     last);
    return first;
}

void Conversation::showNewest()
{
    beginResetModel();
    m_first = readPage(qsizetype(m_messages.size()));
    endResetModel();
    emit pageChanged();
    emit newestShown();
}

void Conversation::showOlder()
{
    const int shown = rowCount();
    const qsizetype first = readPage(m_first);
    m_first = qsizetype(m_messages.size()) - shown;
    if (first < m_first) {
        beginInsertRows({}, shown, shown + int(m_first - first) - 1);
        m_first = first;
        endInsertRows();
    }
    emit pageChanged();
}

int Conversation::rowCount(const QModelIndex& parent) const
{
    return parent.isValid() ? 0 : int(qsizetype(m_messages.size()) - m_first);
}

QVariant Conversation::data(const QModelIndex& index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const ChatMessage& message = m_messages[m_messages.size() - 1 - size_t(index.row())];
    switch (role) {
    case Sender:
        return message.record.senderName;
    case Text:
        return message.chatMessage();
    case IsOwn:
        return message.isOwn;
    case Ink:
        return readable(message.record.msgFontColor);
    case IsSending:
        return message.state == ChatMessage::Sending;
    case IsLate:
        return message.state == ChatMessage::Late;
    case IsRefused:
        return message.state == ChatMessage::Refused;
    default:
        return {};
    }
}

QHash<int, QByteArray> Conversation::roleNames() const
{
    return {{Sender, "sender"},     {Text, "words"},  {IsOwn, "own"},        {Ink, "ink"},
            {IsSending, "sending"}, {IsLate, "late"}, {IsRefused, "refused"}};
}

} // namespace people

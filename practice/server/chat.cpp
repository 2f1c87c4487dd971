/*
 * Checks chat messages from clients and stores them as records in two shared objects, one for
 * everybody and one for private words. Each message passes mayWrite() and then stored(), which
 * rejects or completes it, before it gets its slot. Some of the presenter's messages also open or
 * close the chat for the others.
 */
#include "practice/server/chat.h"

#include "base/delimited.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString publicObject = u"rec_chatall"_s;
const QString privateObject = u"private_all"_s;
const QString everybody = u"-1"_s;
constexpr qsizetype longest = 20'000;
enum Field { Sender = 1, SenderName = 2, Markup = 3, Receiver = 4, Type = 7, Count = 11 };

QString typeOf(const Call& call) { return call[0].toText().section(delimited::mark, Type, Type); }

} // namespace

void Chat::answer(CallTable& calls)
{
    calls[u"ChatManager.vantel7_0.SendChat"_s] = [this](const Call& call) { sayToAll(call); };
    calls[u"ChatManager.vantel7_0.SendPrivateChat"_s] = [this](const Call& call) { sayToOne(call); };
}

bool Chat::isPrivate(const QString& object) { return object == privateObject; }

bool Chat::isParty(const User* user, const QString& slot)
{
    return user && (sameId(slot.section(u'_', 0, 0), user->id) || sameId(slot.section(u'_', 1, 1), user->id));
}

// The record as it is kept, mostly with its place in the history behind it; empty when it can't be the
// caller's.
QString Chat::stored(const Call& call, const QString& receiver)
{
    QStringList fields = call[0].toText().split(delimited::mark);
    // The sender named in the record must be the caller, and the receiver the one it is filed for.
    if (fields.size() != Count || fields[Sender] != QString::number(call.user.id) ||
        fields[Receiver] != receiver || call[0].toText().size() > longest)
        return {};
    fields[SenderName] = delimited::plain(call.user.record.text(u"userName"));
    // Counts even where the record doesn't show it, as slot names are made from it.
    ++m_count;
    const bool isLonger = m_habits[Habit::longerChatRecords];
    if (isLonger || receiver == everybody || numbersPrivate)
        fields.insert(Count - 1, QString::number(m_count));
    // Both go in front of the last field, the id before the number: eleven fields become thirteen,
    // ending with id, number and the old last one.
    if (isLonger)
        fields.insert(Count - 1, QString::number(call.user.id));
    return fields.join(delimited::mark);
}

// Whatever is no message switches the chat of others, in some client or other.
bool Chat::mayWrite(const Call& call) const
{
    const User& user = call.user;
    return user.record.text(u"userBlocked") != "blocked"_L1 &&
           (user.isPresenter || (m_isOpen && typeOf(call) == "m"_L1));
}

void Chat::sayToAll(const Call& call)
{
    if (!mayWrite(call))
        return;
    const QString record = stored(call, everybody);
    if (record.isEmpty())
        return;
    const QString type = typeOf(call);
    // Only presenters get here with "e" or "d", as mayWrite() lets others send nothing but "m".
    if (type == "e"_L1 || type == "d"_L1)
        m_isOpen = type == "e"_L1;
    m_objects.change(publicObject, {{u"m"_s + QString::number(m_count), record}});
}

// Pupils write to presenters only.
void Chat::sayToOne(const Call& call)
{
    const User* const other = m_audience.find(call[2]);
    if (!mayWrite(call) || !other || (!call.user.isPresenter && !other->isPresenter))
        return;
    const QString receiver = QString::number(other->id);
    const QString record = stored(call, receiver);
    if (record.isEmpty())
        return;
    // With ids 7 and 3 both directions share "3_7", and each message replaces the one before.
    // Otherwise 7 writing to 3 as message 12 gets "7_3_12". isParty() reads the first two parts in
    // either form.
    const QString slot =
        m_habits[Habit::lastPrivateWordsOnly]
            ? u"%1_%2"_s.arg(std::min(call.user.id, other->id)).arg(std::max(call.user.id, other->id))
            : u"%1_%2_%3"_s.arg(call.user.id).arg(receiver).arg(m_count);
    m_objects.change(privateObject, {{slot, record}});
}

} // namespace practice

#include "people/chat/chatrecord.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"

#include <QCryptographicHash>

using namespace Qt::StringLiterals;

namespace people {

namespace {

enum Place { Markup = 3, Type = 7 };

// Servers add fields at the end, and other clients leave the mark in names and messages.
qsizetype placeOfType(const delimited::Fields& fields)
{
    static const QStringList types{u"m"_s, u"e"_s, u"d"_s, u"te"_s, u"td"_s, u"s"_s};
    const QString markup = fields.text(Markup);
    const bool isWhole = markup.isEmpty() || markup.endsWith(u'>');
    if (isWhole && types.contains(fields.text(Type)))
        return Type;
    qsizetype place = fields.count() - 4; // the last one that it can have
    while (place > Type && !types.contains(fields.text(place)))
        --place;
    return std::max<qsizetype>(place, Type);
}

// What is written to a sender goes to his id. Whoever claimed that of the class or of a group would turn
// private words into words for all of them.
QString personIn(const QString& senderId)
{
    const ChatRecord answer{.receiverId = senderId};
    return answer.isPrivate() && !answer.isForGroup() ? senderId : QString();
}

} // namespace

QString ChatRecord::text() const
{
    QString unmarked = markup; // of another client; this one writes no marks
    unmarked.replace(delimited::mark, "&#178;"_L1);
    return delimited::frame({senderId, delimited::plain(senderName), unmarked, receiverId, timeOfMessage,
                             colorForUser, type, msgFontColor, msgFontSize});
}

ChatRecord ChatRecord::read(const QString& text)
{
    const delimited::Fields fields(text);
    const qsizetype type = placeOfType(fields), receiver = type - 3;
    qsizetype markup = Markup;
    while (markup < receiver && !fields.text(markup).startsWith(u'<'))
        ++markup;
    if (markup == receiver)
        markup = Markup;
    const qsizetype place = fields.count() - 2; // in the history, where the server has added it
    return {.senderId = personIn(fields.text(1)),
            .senderName = readName(fields.text(2, markup)),
            .markup = fields.text(markup, receiver),
            .receiverId = fields.text(receiver),
            .timeOfMessage = fields.text(type - 2),
            .colorForUser = fields.text(type - 1),
            .type = fields.text(type),
            .msgFontColor = fields.text(type + 1),
            .msgFontSize = fields.text(type + 2),
            .timeStamp = place > type + 2 ? fields.number(place) : 0};
}

QString ChatRecord::identity() const
{
    const QByteArray said = (text() + numberText(timeStamp)).toUtf8();
    return QString::fromLatin1(QCryptographicHash::hash(said, QCryptographicHash::Sha1).toHex());
}

QString ChatRecord::getKeyForConversation(const QString& party, const QString& receiver)
{
    if (receiver == everybody || receiver.contains("grp"_L1))
        return receiver;
    return party < receiver ? party + u'_' + receiver : receiver + u'_' + party;
}

} // namespace people

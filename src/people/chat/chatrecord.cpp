#include "people/chat/chatrecord.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "base/writing.h"

using namespace Qt::StringLiterals;

namespace people {

QString ChatRecord::text() const
{
    QString unmarked = markup; // of another client; this one writes no marks
    unmarked.replace(delimited::mark, "&#178;"_L1);
    return delimited::frame({senderId, delimited::plain(senderName), unmarked, receiverId, timeOfMessage,
                             colorForUser, type, msgFontColor, msgFontSize});
}

// The mark may stand in names and messages of other clients, so that all behind the message is counted from
// the end. There the server may have added the record's place in the history.
ChatRecord ChatRecord::read(const QString& text)
{
    const delimited::Fields fields(text);
    const qsizetype count = fields.count();
    const auto isWord = [&](qsizetype place) {
        return !fields.text(place).isEmpty() && !readNumber(fields.text(place));
    };
    const bool isNumbered = count > 11 && isWord(count - 5); // else that is the colour
    const qsizetype type = std::max<qsizetype>(7, count - (isNumbered ? 5 : 4));
    const qsizetype receiver = type - 3;
    qsizetype markup = 3;
    while (markup < receiver && !fields.text(markup).startsWith(u'<'))
        ++markup;
    if (markup == receiver)
        markup = 3;
    const auto part = [&](qsizetype first, qsizetype end) {
        return fields.all().mid(first, end - first).join(delimited::mark);
    };
    return {.senderId = fields.text(1),
            .senderName = readName(part(2, markup)),
            .markup = part(markup, receiver),
            .receiverId = fields.text(receiver),
            .timeOfMessage = fields.text(type - 2),
            .colorForUser = fields.text(type - 1),
            .type = fields.text(type),
            .msgFontColor = fields.text(type + 1),
            .msgFontSize = fields.text(type + 2),
            .timeStamp = isNumbered ? fields.number(count - 2) : 0};
}

QString ChatRecord::getKeyForConversation(const QString& party, const QString& receiver)
{
    if (receiver == everybody || receiver.contains("grp"_L1))
        return receiver;
    return party < receiver ? party + u'_' + receiver : receiver + u'_' + party;
}

} // namespace people

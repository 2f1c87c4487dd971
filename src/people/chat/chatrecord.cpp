#include "people/chat/chatrecord.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace people {

QString ChatRecord::text() const
{
    return delimited::frame({senderId, delimited::plain(senderName), markup, receiverId, timeOfMessage,
                             colorForUser, type, msgFontColor, msgFontSize});
}

ChatRecord ChatRecord::read(const QString& text)
{
    const delimited::Fields fields(text);
    return {.senderId = fields.text(1),
            .senderName = fields.text(2),
            .markup = fields.text(3),
            .receiverId = fields.text(4),
            .timeOfMessage = fields.text(5),
            .colorForUser = fields.text(6),
            .type = fields.text(7),
            .msgFontColor = fields.text(8),
            .msgFontSize = fields.text(9),
            .timeStamp = fields.number(fields.count() - 2)};
}

QString ChatRecord::getKeyForConversation(const QString& party, const QString& receiver)
{
    if (receiver == everybody || receiver.contains("grp"_L1))
        return receiver;
    return party < receiver ? party + u'_' + receiver : receiver + u'_' + party;
}

} // namespace people

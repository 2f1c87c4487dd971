#pragma once

#include <QString>

namespace people {

// What somebody says, or how the presenter switches the chat, as it travels. Texts may hold anything: the
// markup by chatmarkup.h, the name made plain here.
struct ChatRecord
{
    static inline const QString everybody = QStringLiteral("-1");

    QString senderId, senderName, markup;
    QString receiverId = everybody; // or a user, or a group ("grp…")
    QString timeOfMessage;
    QString colorForUser = QStringLiteral("0");
    QString type = QStringLiteral("m"); // a message; "e" and "d" let attendees write, or no longer
    QString msgFontColor, msgFontSize;
    double timeStamp = 0; // only the server's records have one: it orders the history

    QString text() const;
    static ChatRecord read(const QString& text);

    bool isMessage() const { return type == u"m"; }
    bool isForGroup() const { return receiverId.contains(u"grp") || receiverId == u"-2"; }
    bool isFrom(int userId) const { return senderId.toInt() == userId; }
    // Who speaks with whom, the same for both.
    QString conversation() const { return getKeyForConversation(senderId, receiverId); }
    static QString getKeyForConversation(const QString& party, const QString& receiver);
};

} // namespace people

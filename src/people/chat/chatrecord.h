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
    double timeStamp = 0; // orders the history; the server counts the public ones, and maybe the others
    bool isNew = true;    // never read by this client, also not before the connection was lost

    QString text() const;
    static ChatRecord read(const QString& text);

    bool isMessage() const { return type == u"m"; }
    bool isPrivate() const { return receiverId != everybody; }
    bool isForGroup() const { return receiverId.contains(u"grp") || receiverId == u"-2"; }
    bool isFrom(int userId) const { return senderId.toInt() == userId; }
    QString identity() const; // short, and hardly that of another one
    // Who speaks with whom, the same for both.
    QString conversation() const { return getKeyForConversation(senderId, receiverId); }
    static QString getKeyForConversation(const QString& party, const QString& receiver);
};

} // namespace people

/*
 * Knows the people of one class and reaches their clients. Calls go over a user's main connection,
 * so whoever is away is passed over without notice; streaming connections are listed apart and
 * called by themselves. Ids arrive as Values and are compared by sameId().
 */
#include "practice/server/audience.h"

#include "rtmp/amf0.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

Record User::ownRecord() const
{
    // A copy, as the record itself goes to everybody and must not carry the server id.
    Record own = record.copy();
    own.set(u"userServerID", serverId);
    if (!staticId.isEmpty())
        own.set(u"userStaticID", staticId);
    return own;
}

Record brief(const Record& sent)
{
    constexpr qsizetype room = 8000; // bytes; clients need a tenth
    Record taken;
    QByteArray bytes;
    for (const QString& field : sent.keys()) {
        const qsizetype before = bytes.size();
        bytes += field.toUtf8();
        // Measures each field as it would be sent. One that doesn't fit is cut off again, and
        // later ones still get their chance: after 7990 bytes a field of 50 is left out, but one
        // of 10 fills the 8000 exactly.
        rtmp::writeAmf(bytes, sent.value(field));
        if (bytes.size() <= room)
            taken.set(field, sent.value(field));
        else
            bytes.truncate(before);
    }
    return taken;
}

User* Audience::find(const Value& id) const
{
    const auto found =
        std::find_if(users.begin(), users.end(), [&](auto& user) { return sameId(id, user->id); });
    return found == users.end() ? nullptr : found->get();
}

User* Audience::online(const Value& id) const
{
    User* const user = find(id);
    return user && user->isOnline() ? user : nullptr;
}

int Audience::attendeesOnline() const
{
    return int(std::count_if(users.begin(), users.end(),
                             [](auto& user) { return user->isOnline() && !user->isPresenter; }));
}

void Audience::tell(const User& user, const QString& method, const ValueList& arguments) const
{
    if (user.main)
        user.main->call(method, arguments);
}

void Audience::tellAll(const QString& method, const ValueList& arguments, const User* except) const
{
    for (const auto& user : users) {
        if (user.get() != except)
            tell(*user, method, arguments);
    }
}

void Audience::tellStreaming(const QString& method, const ValueList& arguments) const
{
    for (rtmp::Peer* peer : streaming)
        peer->call(method, arguments);
}

Value Audience::streamList() const
{
    ValueList list;
    Record byUser;
    for (const auto& user : users) {
        if (user->stream.isEmpty())
            continue;
        list.push_back(user->stream);
        byUser.set(QString::number(user->id), user->stream);
    }
    return habits[Habit::streamsByUser] ? Value(byUser) : Value(list);
}

const Value& Call::operator[](size_t index) const
{
    // Static, so that the reference returned for a missing argument stays valid.
    static const Value nothing;
    return index < arguments.size() ? arguments[index] : nothing;
}

} // namespace practice

#pragma once

#include "base/scheduler.h"
#include "practice/habits/habits.h"
#include "rtmp/peer.h"

#include <QSet>

namespace practice {

namespace control {
inline const QString audio = QStringLiteral("audio");
inline const QString video = QStringLiteral("video");
inline const QString writing = QStringLiteral("writing");
} // namespace control
inline bool isControl(const QString& type)
{
    return type == control::audio || type == control::video || type == control::writing;
}

// Somebody who is, or was, in a class. The class remembers people: they come back under their old id.
struct User
{
    int id = 0;
    QString serverId; // who shows it with the id is taken for this user, so only their own client learns it
    QString staticId; // of an account, or empty
    QString joinedAs; // the name when they came first
    bool isPresenter = false;

    Record record;          // what every client may know
    QSet<QString> controls; // that the class lets them use now, whether their client has confirmed or not
    QSet<QString> offers;   // that their client is asked to accept
    Scheduler::Duration writesUntil{0}; // a stroke may end after its control went
    Record stream;                      // what they publish; empty when nothing

    rtmp::Peer* main = nullptr; // none while they are away
    bool knowsCount = false;    // the server's own, on this connection
    bool isOnline() const { return main != nullptr; }
    Record ownRecord() const; // with what only their own client may know
};

// What a client says about its user goes to everybody, and to newcomers with all the others in one message.
// Takes the fields that have room there.
Record brief(const Record& sent);

// Everybody in one class, and how to call their clients.
class Audience
{
public:
    const Habits& habits;
    std::vector<std::unique_ptr<User>> users;
    std::vector<rtmp::Peer*> streaming; // connections that carry pictures and voices

    User* find(const Value& id) const;
    User* online(const Value& id) const; // none when away
    int attendeesOnline() const;

    void tell(const User& user, const QString& method, const ValueList& arguments = {}) const;
    void tellAll(const QString& method, const ValueList& arguments = {}, const User* except = nullptr) const;
    void tellStreaming(const QString& method, const ValueList& arguments = {}) const;

    Value streamList() const;
};

// A call that a client made, by somebody who is in the class.
struct Call
{
    User& user;
    rtmp::Peer& peer;
    const ValueList& arguments;

    const Value& operator[](size_t index) const;                                 // undefined past the end
    bool isAbout(size_t index) const { return sameId((*this)[index], user.id); } // themselves
};
using CallTable = QHash<QString, std::function<void(const Call&)>>;

} // namespace practice

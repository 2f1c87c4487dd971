/*
 * Keeps the list of the other participants, with an index from user id to entry and remembered
 * row. startAnew() sets the present index aside and makes a new list, add() fills it, and filled()
 * then raises RemoveOfflineUserInfo for those who did not return. Single arrivals and departures
 * go through arrive() and leave(), which compare connection ids. add() and remove() use the list
 * without a null check, so startAnew() has to run before them, and again after clear().
 */
#include "session/participants.h"

#include "base/writing.h"
#include "session/events.h"
#include "session/phoneviewers.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

QStringList roles()
{
    QStringList roles{u"userInfo.userID"_s,   u"userInfo.userName"_s,
                      u"userInfo.userType"_s, u"userInfo.userBlocked"_s,
                      u"userInfo.groupID"_s,  u"userInfo.userRaisehand"_s,
                      u"userInfo.OS"_s,       u"isSelected"_s,
                      u"isNotResponding"_s,   u"p2pStatus"_s};
    for (const QString& field : ControlRecord::userFields())
        roles.append("userInfo."_L1 + field);
    return roles;
}

// A user's record names the connection by which he is here.
bool isSameConnection(const Record& one, const Record& other)
{
    // A missing id on either side counts as the same connection: "" and "7" match, "7" and "8" do
    // not.
    const QString id = one.text(u"userServerID"), otherId = other.text(u"userServerID");
    return id.isEmpty() || otherId.isEmpty() || id == otherId;
}

} // namespace

bool isOnTablet(const Record& user)
{
    const QString system = user.text(u"OS").toLower();
    return system.contains("iphone os"_L1) || system.contains("android"_L1);
}

bool isBlocked(const Record& user) { return user.text(u"userBlocked") == "blocked"_L1; }

Participants::Participants(const LayerContext& context, PhoneViewers& phones)
    : m_context(context), m_phones(phones)
{
    m_context.calls.take(u"UpdateUserNameUFS"_s, this, &Participants::UpdateUserNameUFS);
}

void Participants::startAnew()
{
    // Saved before clear() empties m_places, since filled() needs both to see who is missing.
    m_before = m_places;
    clear();
    m_context.fields.participantColl = std::make_shared<RecordList>(roles());
}

void Participants::filled()
{
    // Taking m_before out leaves it empty, so another filled() without a new startAnew() announces
    // nobody.
    const auto before = std::exchange(m_before, {});
    for (auto each = before.cbegin(); each != before.cend(); ++each) {
        if (!m_places.contains(each.key()))
            m_context.layer.raise(session::RemoveOfflineUserInfo{each->entry.record(u"userInfo")});
    }
}

void Participants::clear()
{
    m_places.clear();
    // The field is null before the list is emptied, so whatever runs during old->clear() finds no
    // current list. The posted lambda then holds the last reference from here until the scheduler
    // has run it.
    const auto old = std::exchange(m_context.fields.participantColl, nullptr);
    if (!old)
        return;
    old->clear();
    m_context.platform.scheduler.post([old] {}); // a listener of the list may be running
}

void Participants::add(const Record& user)
{
    const Value id = user.value(u"userID");
    // Copies of a Record share their data: setting the name through this copy changes `user`
    // itself, which the lines below read again.
    Record(user).set(u"userName", readName(user.text(u"userName")));
    remove(id);
    m_phones.check(user);

    RecordList& list = *m_context.fields.participantColl;
    const Record entry{{u"userInfo"_s, user}, {u"connectTime"_s, user.value(u"userConnectTime")}};
    // The count before append() is the row the entry will get: with 3 entries present, the new one
    // goes to row 3.
    m_places.insert(id.toInt(), {entry, list.count()});
    m_context.fields.dicIdToNames.insert(id.toInt(), user.text(u"userName"));
    list.append(entry);
    m_context.log(8013, {u"addParticipant"_s, QString::number(list.count()), user.text(u"userName"),
                         user.text(u"userType"), id.toText()});
    announceStopped(user);
}

void Participants::announceStopped() const
{
    const auto all = m_context.fields.participantColl;
    // Goes through a copy of the records, because a listener of AudioVideoStopped may change the
    // list during the loop.
    for (const Record& entry : std::vector(all->records()))
        announceStopped(entry.record(u"userInfo"));
}

void Participants::announceStopped(const Record& user) const
{
    const ControlRecord told = ControlRecord::ofUser(user);
    const auto picture = told.state(Medium::Picture);
    const auto announce = [&] { m_context.layer.raise(session::AudioVideoStopped{user}); };
    if (picture == ControlRecord::Off && told.state(Medium::Voice) == ControlRecord::Off)
        announce();
    if (user.text(u"userType") == "p"_L1 && user.text(u"userSettings") != "allow"_L1 &&
        picture != ControlRecord::Never)
        announce();
}

void Participants::arrive(const Record& user)
{
    const auto earlier = find(user.value(u"userID"));
    if (earlier && !isSameConnection(earlier->record(u"userInfo"), user))
        leave(earlier->record(u"userInfo"));
    add(user);
}

void Participants::leave(const Record& user)
{
    const auto entry = find(user.value(u"userID"));
    // Somebody who is back on connection "9" stays when the server later reports the loss of "7".
    if (entry && !isSameConnection(entry->record(u"userInfo"), user))
        return;
    remove(user.value(u"userID"));
    m_context.layer.raise(session::RemoveOfflineUserInfo{user});
}

void Participants::remove(const Value& userId)
{
    RecordList& list = *m_context.fields.participantColl;
    const int row = rowOf(userId);
    if (row >= 0) {
        m_places.remove(userId.toInt());
        list.removeAt(row);
    }
    m_context.log(8012, {u"removeParticipant"_s, QString::number(list.count())});
}

std::optional<Record> Participants::find(const Value& userId) const
{
    const Record& own = m_context.fields.clientDetails;
    // The own entry is built anew for each call. Changes to its userInfo reach clientDetails, but
    // fields set on the entry itself are gone with it.
    if (m_context.isOwnId(userId))
        return own.isEmpty() ? std::nullopt : std::optional(Record{{u"userInfo"_s, own.record(u"user")}});
    const auto place = m_places.constFind(userId.toInt());
    return place == m_places.constEnd() ? std::nullopt : std::optional(place->entry);
}

void Participants::changed(const Record& entry)
{
    const Record user = entry.record(u"userInfo");
    const Value id = user.value(u"userID");
    if (m_context.isOwnId(id)) {
        m_context.info.joinedAs(user);
        m_context.layer.raise(session::OwnUserChange{});
        return;
    }
    const int row = rowOf(id);
    if (row >= 0)
        m_context.fields.participantColl->changed(row);
}

int Participants::rowOf(const Value& userId)
{
    const auto place = m_places.find(userId.toInt());
    if (place == m_places.end())
        return -1;
    const RecordList& list = *m_context.fields.participantColl;
    const auto isIt = [&](const Record& entry) { return entry.isSame(place->entry); };
    // When somebody at row 2 leaves, an entry remembered at row 5 moves to 4. Row 5 is then past
    // the end or holds another entry, so the search runs and stores 4. While nothing has moved, no
    // search is needed.
    if (place->row >= list.count() || !isIt(list.at(place->row)))
        place->row = list.indexWhere(isIt); // somebody above has left
    return place->row;
}

void Participants::UpdateUserNameUFS(const Value& userId, const QString& sent)
{
    const auto entry = find(userId);
    if (!entry)
        return;
    const QString name = readName(sent);
    entry->record(u"userInfo").set(u"userName", name);
    if (!m_context.isOwnId(userId))
        m_context.fields.dicIdToNames.insert(userId.toInt(), name);
    changed(*entry);
}

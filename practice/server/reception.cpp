/*
 * Decides whether a client may enter a class and which user it is there. refusal() gives a reason
 * or nothing; recognize() compares what was sent with the users known so far, first by the ids of
 * an earlier visit, then by account, and enrols whoever fits neither. recognize() doesn't ask
 * refusal() itself, so a caller has to do that before.
 */
#include "practice/server/reception.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr qsizetype longestName = 200;
constexpr size_t mostUsers = 2000; // ever

} // namespace

const QString Reception::classOver = u"0"_s;
const QString Reception::classFull = u"2"_s;

// Claiming the type "p" isn't enough: the account must also be that of this lesson's presenter.
bool Reception::isPresenter(const Record& sent) const
{
    return sent.text(u"userType") == "p"_L1 && sent.text(u"userStaticID") == m_school.presenterId(m_lesson);
}

std::optional<QString> Reception::refusal(const Record& sent) const
{
    const auto state = m_lesson.state();
    // A permanent class that still waits can't be entered, not even by its presenter. Other
    // waiting classes can, and so can live ones; the remaining states count as over.
    const bool waitsForPresenter = state == Lesson::State::Waiting && m_lesson.plan().permanent;
    if (waitsForPresenter || (state != Lesson::State::Waiting && state != Lesson::State::Live))
        return classOver;
    // The presenter, and whoever sends an id that is online, take no further seat and get into a
    // full class. The limit on users holds for them too.
    const bool needsSeat = !isPresenter(sent) && !m_audience.online(sent.value(u"userID"));
    if ((needsSeat && m_lesson.isFull()) || m_audience.users.size() >= mostUsers)
        return classFull;
    return std::nullopt;
}

// Who shows both ids of an earlier visit is that user again. The name must fit too: two people who share a
// tablet share what it remembers.
Reception::Guest Reception::recognize(const Record& sent)
{
    // Cut before it is compared, since joinedAs holds the cut name as well.
    const QString name = sent.text(u"userName", u"Guest"_s).left(longestName);
    // The records made by enrol() say -1 where there is no account, so "-1" is read as an empty
    // id.
    const QString staticId = sent.text(u"userStaticID") == "-1"_L1 ? QString() : sent.text(u"userStaticID");
    User* const known = m_audience.find(sent.value(u"userID"));
    if (known && known->serverId == sent.text(u"userServerID") && known->joinedAs == name &&
        known->staticId == staticId && known->isPresenter == isPresenter(sent))
        return {*known, Guest::IsBack};
    if (User* const same = sameAccount(staticId, isPresenter(sent)))
        return {*same, Guest::SignsInElsewhere};
    return {enrol(sent, name, staticId), Guest::IsNew};
}

// Visitors without an account all have an empty id, which must not make them one person. The role
// has to fit too, so an account can be here once as presenter and once as attendee.
User* Reception::sameAccount(const QString& staticId, bool isPresenter) const
{
    const auto& users = m_audience.users;
    const auto found = std::find_if(users.begin(), users.end(), [&](auto& user) {
        return !staticId.isEmpty() && user->staticId == staticId && user->isPresenter == isPresenter;
    });
    return found == users.end() ? nullptr : found->get();
}

User& Reception::enrol(const Record& sent, const QString& name, const QString& staticId)
{
    // The list owns users through pointers, so this reference stays valid when the list grows.
    User& user = *m_audience.users.emplace_back(std::make_unique<User>());
    user.id = ++m_lastId;
    user.serverId = secretText();
    user.staticId = staticId;
    user.joinedAs = name;
    user.isPresenter = isPresenter(sent);
    if (user.isPresenter)
        user.controls = {control::audio, control::video, control::writing};

    const QString type = user.isPresenter ? u"p"_s : u"a"_s;
    const QString holds = user.isPresenter ? u"true"_s : u"false"_s;
    // These replace what the client said about itself; its other fields stay. The real server id
    // and account id are kept out of the record, because recognize() accepts them as proof of an
    // earlier visit.
    const std::pair<const char16_t*, Value> fields[] = {
        {u"userID", user.id},
        {u"userServerID", QString()},
        {u"userStaticID", -1},
        {u"userName", name},
        {u"userType", type},
        {u"groupUserType", type},
        {u"groupID", u"-1"_s},
        {u"userBlocked", u"0"_s},
        {u"userRaisehand", u"0"_s},
        {u"userVideo", holds},
        {u"userAudio", holds},
        {u"userWriting", holds},
        // Without these a presenter's client publishes nothing.
        {u"videoStatus", user.isPresenter ? u"videoStarted"_s : QString()},
        {u"audioStatus", user.isPresenter ? u"audioUnMuted"_s : QString()},
    };
    user.record = sent.copy();
    user.record.remove(u"streamSer");
    for (const auto& [field, value] : fields)
        user.record.set(field, value);
    return user;
}

} // namespace practice

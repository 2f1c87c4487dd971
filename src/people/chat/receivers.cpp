/*
 * Keeps the sorted list of people with whom this user can talk alone. Its rows come from two
 * sources, the participants of the class and the talks so far, and live in m_people, which the
 * proxy sorts. open() fills it and connects to the participants; from then on their changes run
 * through update(), which alters the rows in place.
 */
#include "people/chat/receivers.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

Record receiver(const QString& id, const QString& name, bool isHere, bool isUnread)
{
    return {{u"userID"_s, id}, {u"userName"_s, name}, {u"here"_s, isHere}, {u"unread"_s, isUnread}};
}

} // namespace

Receivers::Receivers() : m_people({u"userID"_s, u"userName"_s, u"here"_s, u"unread"_s})
{
    setSourceModel(&m_people);
    sort(0);
}

void Receivers::open(std::shared_ptr<RecordList> participants, bool asPresenter)
{
    if (m_participants)
        m_participants->disconnect(this);
    m_participants = std::move(participants);
    m_isPresenter = asPresenter;
    m_people.clear();
    if (!m_participants)
        return;
    std::vector<Record> people = wanted();
    // Unread is frozen here into "first", the sort key. update() carries it over, so a row whose
    // words are read meanwhile keeps its place.
    for (Record& person : people)
        person.set(u"first", person.flag(u"unread"));
    m_people.assign(std::move(people));
    for (const auto change : {&RecordList::rowsInserted, &RecordList::rowsRemoved})
        connect(m_participants.get(), change, this, &Receivers::update);
    connect(m_participants.get(), &RecordList::dataChanged, this, &Receivers::update);
    connect(m_participants.get(), &RecordList::modelReset, this, &Receivers::update);
}

void Receivers::update()
{
    if (!m_participants)
        return;
    std::vector<Record> people = wanted();
    const auto isSame = [](const Record& person) {
        return [id = person.text(u"userID")](const Record& each) { return each.text(u"userID") == id; };
    };
    // From the end, so that a removal doesn't shift the rows still to be looked at.
    for (int row = m_people.count() - 1; row >= 0; --row) {
        if (std::none_of(people.begin(), people.end(), isSame(m_people.at(row))))
            m_people.removeAt(row);
    }
    for (Record& person : people) {
        const int row = m_people.indexWhere(isSame(person));
        if (row < 0) {
            m_people.append(person);
            continue;
        }
        person.set(u"first", m_people.at(row).flag(u"first"));
        m_people.replace(row, person);
    }
}

// Needs a list of participants, and talks must be set, as calling an empty std::function throws.
// Example for an attendee: with presenter P and attendees A and B here, and talks with A and the
// departed C, the result has P and A, then C with "here" false; B is left out.
std::vector<Record> Receivers::wanted() const
{
    std::vector<const Conversation*> past = talks();
    std::vector<Record> people;
    for (const Record& entry : m_participants->records()) {
        const Record user = entry.record(u"userInfo");
        const QString id = user.text(u"userID");
        const auto talk = std::find_if(past.begin(), past.end(),
                                       [&](const Conversation* each) { return each->partnerId == id; });
        const bool hasTalked = talk != past.end();
        if (m_isPresenter || hasTalked || user.text(u"userType") == "p"_L1)
            people.push_back(receiver(id, user.text(u"userName"), true, hasTalked && (*talk)->isUnread));
        // What was found is taken out, so that past ends with those who aren't here.
        if (hasTalked)
            past.erase(talk);
    }
    for (const Conversation* talk : past)
        people.push_back(receiver(talk->partnerId, talk->partnerName, false, talk->isUnread));
    return people;
}

bool Receivers::lessThan(const QModelIndex& left, const QModelIndex& right) const
{
    const Record a = m_people.at(left.row()), b = m_people.at(right.row());
    if (a.flag(u"first") != b.flag(u"first"))
        return a.flag(u"first");
    return a.text(u"userName").localeAwareCompare(b.text(u"userName")) < 0;
}

} // namespace people

#include "people/hands/raisehandnotification.h"

#include "base/delimited.h"
#include "people/sessionclasslink.h"

#include <map>

using namespace Qt::StringLiterals;

namespace people {

namespace {

// Of a record; the first and the last are empty. Older clients let the mark into the name, so that what
// follows it is counted from the end.
enum Field { UserId = 1 };
enum FieldFromEnd { Presence = 2, IsRaised };

QString slotOf(const QString& userId) { return u"rh_"_s + userId; }

} // namespace

RaiseHandNotification::RaiseHandNotification(Scheduler& scheduler, std::unique_ptr<ClassLink> link)
    : m_link(std::move(link)), m_read(scheduler, [this] { readAll(false); })
{}

struct RaiseHandNotification::Hand
{
    explicit Hand(const Value& value) : fields(value.toText()) {}
    int id() const { return fields.integer(UserId); }
    bool isRaised() const { return fields.text(fields.count() - IsRaised) == "1"_L1; }
    bool isPresent() const { return fields.text(fields.count() - Presence) == "on"_L1; }
    delimited::Fields fields;
};

// What was raised or lowered while the connection was down is in the first report of the object. Only this
// user's own hand is remembered: he wants to know when it was seen.
void RaiseHandNotification::classBegan()
{
    const QSet<int> others = m_raised - QSet<int>{m_link->userId()};
    m_raised -= others;
    for (const int id : others)
        raise(RaiseHandAcknowledged{QString::number(id), false});
    follow(m_link->participants());
    m_unread.clear();
    m_object = m_link->sharedObject(u"raiseHand_fso"_s);
    if (m_object)
        m_object->onSync = [this](const rtmp::Sync& sync) { read(sync); };
}

void RaiseHandNotification::classLeft()
{
    follow(nullptr);
    m_object.reset();
    m_raised.clear();
    m_isOnItsWay = false;
}

void RaiseHandNotification::follow(const std::shared_ptr<RecordList>& participants)
{
    if (m_participants)
        m_participants->disconnect(this);
    m_participants = participants;
    m_present.clear();
    if (!m_participants)
        return;
    const auto each = [this](int first, int last, auto act) {
        for (int row = first; row <= last; ++row)
            (this->*act)(m_participants->at(row).record(u"userInfo"));
    };
    for (const Record& entry : m_participants->records())
        countIn(entry.record(u"userInfo"));
    connect(
        m_participants.get(), &RecordList::rowsInserted, this,
        [each](const QModelIndex&, int first, int last) { each(first, last, &RaiseHandNotification::came); });
    connect(
        m_participants.get(), &RecordList::rowsAboutToBeRemoved, this,
        [each](const QModelIndex&, int first, int last) { each(first, last, &RaiseHandNotification::left); });
}

void RaiseHandNotification::countIn(const Record& user)
{
    m_present.insert(user.integer(u"userID"), user.text(u"userType") == "p"_L1);
}

// Who left with a raised hand has it up again when he returns.
void RaiseHandNotification::came(const Record& user)
{
    const QString id = user.text(u"userID");
    countIn(user);
    if (m_object && Hand(m_object->value(slotOf(id))).isRaised() && tellsOfOthers())
        write(id, user.text(u"userName"), true, true);
}

void RaiseHandNotification::left(const Record& user)
{
    const QString id = user.text(u"userID");
    m_present.remove(id.toInt());
    if (m_raised.remove(id.toInt()) && tellsOfOthers())
        write(id, user.text(u"userName"), true, false);
}

// One client is enough to tell of it: in a large class everybody would write, and everybody hear of it.
bool RaiseHandNotification::tellsOfOthers() const
{
    return m_link->isPresenter() || std::find(m_present.begin(), m_present.end(), true) == m_present.end();
}

void RaiseHandNotification::read(const rtmp::Sync& sync)
{
    for (const auto& change : sync.changes)
        m_unread.insert(change.slot);
    if (!sync.first) {
        m_read.ask();
        return;
    }
    readAll(true);
    if (m_isOnItsWay)
        write(QString::number(m_link->userId()), m_link->userName(), true, true);
}

// A hand that went up and down many times is where it ended. However many records there are, each person
// counts once, and so do all together who are not here.
void RaiseHandNotification::readAll(bool isFirst)
{
    constexpr int nobody = -1;
    std::map<int, Hand> hands;
    for (const QString& slot : std::exchange(m_unread, {})) {
        const Value value = m_object ? m_object->value(slot) : Value();
        if (value.isNothing())
            continue;
        const Hand hand(value);
        const int id = hand.id();
        const bool counts = id == m_link->userId() || m_present.contains(id) || m_raised.contains(id);
        hands.insert_or_assign(counts ? id : nobody, hand);
    }
    for (const auto& [id, hand] : hands)
        read(hand, isFirst);
}

// Anybody may write that somebody has left with a raised hand. Who is here is known without that.
void RaiseHandNotification::read(const Hand& hand, bool isFirst)
{
    const int id = hand.id();
    const bool isOwn = id == m_link->userId();
    const QString attendee = QString::number(id);
    if (isOwn && (hand.isRaised() || !isFirst))
        m_isOnItsWay = false;
    if (hand.isRaised() && (isOwn || m_present.contains(id))) {
        m_raised.insert(id);
        raise(RaiseHandGenerated{attendee});
        return;
    }
    if (hand.isRaised() && hand.isPresent())
        return; // hands of those who are not here count for nobody
    const bool wasUp = m_raised.remove(id);
    if (!isFirst || wasUp)
        raise(RaiseHandAcknowledged{attendee, wasUp && !hand.isRaised()});
}

void RaiseHandNotification::raiseHandToPresenter(const QString& userId, const QString& userName)
{
    m_isOnItsWay = true;
    write(userId, userName, true, true);
}

void RaiseHandNotification::acknowledgeByPresenter(const QString& userId, const QString& userName)
{
    write(userId, userName, false, true);
}

void RaiseHandNotification::write(const QString& userId, const QString& userName, bool raised, bool present)
{
    if (m_object)
        m_object->set(slotOf(userId),
                      delimited::frame({userId, delimited::plain(userName), raised ? u"1"_s : u"0"_s,
                                        present ? u"on"_s : u"off"_s}));
}

std::unique_ptr<IRaiseHand> makeRaiseHand(const WindowContext& context)
{
    return std::make_unique<RaiseHandNotification>(
        context.services.platform.scheduler,
        std::make_unique<SessionClassLink>(context.services, context.controls));
}

} // namespace people

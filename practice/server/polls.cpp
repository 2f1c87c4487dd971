/*
 * Runs one poll at a time. Its state is kept here and in a shared object, where the publisher's
 * details, the sharing of results and each answer have their own entries; calls to the audience
 * open and close the windows. Answers reach the publisher alone or, once results are shared,
 * everybody.
 */
#include "practice/server/polls.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString object = u"rec_poll"_s;
const QString sharing = u"pblRsltToAtt"_s;

} // namespace

const PollQuestion& PollQuestion::of(int poll)
{
    static const std::vector<PollQuestion> all{
        {u"How many sides does a hexagon have?"_s, {u"Five"_s, u"Six"_s, u"Eight"_s}},
        {u"Which of these animals would you most like to write about in your project next week?"_s,
         {u"Red fox"_s, u"Barn owl"_s, u"Hedgehog"_s, u"Grey seal"_s, u"Stag beetle"_s, u"Otter"_s}},
        {u"Is x² always greater than x? Think of 0, of ½ and of −3 before you answer, and remember that "
         "<b>one</b> example is enough to show that something is not always true."_s,
         {u"Yes: a number times itself can only grow, whatever the number is"_s,
          u"No: for every number between 0 and 1 the square is smaller than the number itself, & for 0 and 1 "
          "it is the same"_s,
          u"I don't know yet 🤔"_s}},
        {u"كم عدد أضلاع الشكل السداسي؟"_s, {u"خمسة"_s, u"ستة"_s, u"ثمانية"_s, u"لا أعرف"_s}},
    };
    // Numbers count from 1 and wrap around: with four questions, 5 gives the first again. So do 0
    // and anything below.
    return all[size_t(std::max(poll, 1) - 1) % all.size()];
}

void Polls::answer(CallTable& calls)
{
    calls[u"PollAnswerToPresenter"_s] = [this](const Call& call) { take(call); };
    // Wraps the handler that is already in the table, so that one has to be entered before this
    // runs. It is copied, because the assignment replaces it.
    calls[u"ReceiveStreams"_s] = [this, next = calls.value(u"ReceiveStreams"_s)](const Call& call) {
        next(call);
        // From here on the client listens to polls. One that is open already is not missed.
        list(call.user);
    };
}

QString Polls::record(const QString& user, const QString& name, const QString& option) const
{
    // Needs an open poll. Publisher and answers share this layout; the publisher's has no user and
    // no option.
    return delimited::frame({user, delimited::plain(name), QString(), QString::number(m_publisher),
                             QString::number(m_poll->id), m_poll->account, m_poll->userCode, option});
}

void Polls::publish(const User& publisher, const Poll& poll)
{
    // An open poll is closed first, while m_publisher still names its publisher. The new values
    // must be set before record() reads them.
    close();
    m_poll = poll;
    m_publisher = publisher.id;
    m_objects.change(object, {{u"pollPublisherInfo"_s, record({}, publisher.record.text(u"userName"))}});
    m_audience.tellAll(u"openPollViewer"_s, {publisher.id, poll.userCode, poll.id, poll.account});
}

void Polls::close()
{
    // Empties m_poll and tells whether there was one, so closing twice sends nothing the second
    // time.
    if (!std::exchange(m_poll, std::nullopt))
        return;
    m_audience.tellAll(u"closePollAttendeesReceiver"_s, {m_publisher});
    m_sharesResults = false;
    // By itself: only then do windows with results close.
    m_objects.change(object, {{sharing, 0}});
    m_objects.clear(object, sharing);
}

void Polls::shareResults(bool shared)
{
    if (!m_poll)
        return;
    m_sharesResults = shared;
    m_objects.change(object, {{sharing, int(shared)}});
}

void Polls::list(const User& user) const
{
    // An entry under the user's number means that they have answered, so a client that comes back
    // isn't asked again.
    if (!m_poll || !m_objects.value(object, QString::number(user.id)).isUndefined())
        return;
    const Record entry{{u"userID"_s, m_publisher},
                       {u"pollID"_s, m_poll->id},
                       {u"accNum"_s, m_poll->account},
                       {u"userCode"_s, m_poll->userCode}};
    m_audience.tell(user, u"listenPollHandler"_s, {ValueList{entry}, QString::number(user.id)});
}

void Polls::take(const Call& call)
{
    const int option = call[2].toInt();
    // Options count from 1: with three of them, 1 to 3 pass, while 0 and 4 are dropped without a
    // reply.
    if (!m_poll || !call.isAbout(0) || option < 1 || option > PollQuestion::of(m_poll->id).options.size())
        return;
    const QString name = call.user.record.text(u"userName");
    const QString id = QString::number(call.user.id);
    // Stored under the user's number before anybody is told, so the answer is kept even if the
    // publisher is offline.
    m_objects.change(object, {{id, record(id, name, QString::number(option))}});
    const ValueList answer{call.user.id, m_publisher, QString::number(option), name};
    if (m_sharesResults)
        m_audience.tellAll(u"pollAnswerReceiver"_s, answer);
    else if (const User* const publisher = m_audience.online(m_publisher))
        m_audience.tell(*publisher, u"pollAnswerReceiver"_s, answer);
}

} // namespace practice

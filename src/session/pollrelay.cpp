#include "session/pollrelay.h"

#include "base/writing.h"
#include "session/events.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int mostAnswers = 5'000; // more than any class has people, whoever answers for invented ones

} // namespace

PollRelay::PollRelay(const LayerContext& context) : m_context(context)
{
    auto& calls = m_context.calls;
    calls.take(u"openPollViewer"_s, this, &PollRelay::openPollViewer);
    calls.take(u"pollAnswerReceiver"_s, this, &PollRelay::pollAnswerReceiver);
    calls.take(u"closePollAttendeesReceiver"_s, this, &PollRelay::closePollAttendeesReceiver);
    calls.take(u"listenPollHandler"_s, this, &PollRelay::listenPollHandler);
    calls.take(u"receivePollXml"_s, this, &PollRelay::receivePollXml);
    calls.take(u"updatePollPublisherID"_s, this, &PollRelay::updatePollPublisherID);
}

void PollRelay::open(const Value& publisherId, const Value& userCode, const Value& pollId,
                     const Value& account)
{
    m_context.fields.pollPublisherID = publisherId.toText();
    if (!m_context.isOwnId(publisherId))
        m_context.layer.raise(session::OpenPoll{{{u"p_pollID"_s, pollId},
                                                 {u"p_publisherID"_s, publisherId},
                                                 {u"p_accNum"_s, account},
                                                 {u"p_userCode"_s, userCode}}});
}

void PollRelay::openPollViewer(int publisherId, const Value& userCode, const Value& pollId,
                               const Value& account)
{
    m_context.fields.isPollPublished = true;
    open(publisherId, userCode, pollId, account);
}

void PollRelay::listenPollHandler(const ValueList& polls, const Value& userId)
{
    if (!m_context.isOwnId(userId))
        return;
    for (const auto& poll : polls)
        receivePollXml(poll.toRecord());
}

void PollRelay::receivePollXml(const Record& poll)
{
    const Value publisher = poll.value(u"userID");
    if (!publisher.isNothing() && !m_context.isOwnId(publisher))
        open(publisher, poll.value(u"userCode"), poll.value(u"pollID"), poll.value(u"accNum"));
}

bool PollRelay::sendPollAnswerToPresenter(int userId, const QString& publisherId, int option, int pollId)
{
    if (!m_context.main())
        return false;
    m_context.fields.pollPublisherID = publisherId;
    return m_context.callMain(u"PollAnswerToPresenter"_s, {userId, publisherId, option, pollId});
}

void PollRelay::fillPollArray(const Value& answererId, const QString& option, const QString& userName)
{
    m_context.fields.pollReceiverArray.append(
        {{u"attempeterID"_s, answererId}, {u"optionNum"_s, option}, {u"userName"_s, readName(userName)}});
}

void PollRelay::pollAnswerReceiver(const Value& answererId, const Value& publisherId, const QString& option,
                                   const QString& userName)
{
    RecordList& answers = m_context.fields.pollReceiverArray;
    const int earlier = answers.indexWhere(
        [&](const Record& answer) { return sameId(answer.value(u"attempeterID"), answererId); });
    if (earlier >= 0)
        answers.removeAt(earlier);
    else if (answers.count() >= mostAnswers)
        return;
    fillPollArray(answererId, option, userName);
    if (m_context.isOwnId(publisherId) || m_context.fields.isPollResultPublishedToAtt)
        announceResults();
}

void PollRelay::announceResults()
{
    if (m_context.fields.isPollPublished || m_context.fields.isPollResultPublishedToAtt)
        m_context.layer.raise(session::PollResult{});
}

void PollRelay::closePollAttendeesReceiver(const Value& publisherId)
{
    if (m_context.isOwnId(publisherId))
        return;
    m_context.fields.pollReceiverArray.clear();
    m_context.layer.raise(session::RemovePollViewer{});
    m_context.layer.raise(session::EnablePollBtn{});
    m_context.fields.isPollPublished = false;
}

void PollRelay::updatePollPublisherID(const QString& publisherId)
{
    m_context.fields.pollPublisherID = publisherId;
}

#pragma once

#include "session/layercontext.h"

// Polls between the presenter who publishes one and the attendees who answer.
class PollRelay
{
public:
    explicit PollRelay(const LayerContext& context);

    // False: offline, nothing was sent.
    bool sendPollAnswerToPresenter(int userId, const QString& publisherId, int option, int pollId);
    void fillPollArray(const Value& answererId, const QString& option, const QString& userName);
    void announceResults(); // only while a poll or its results are out

private:
    void openPollViewer(int publisherId, const Value& userCode, const Value& pollId, const Value& account);
    void pollAnswerReceiver(const Value& answererId, const Value& publisherId, const QString& option,
                            const QString& userName);
    void closePollAttendeesReceiver(const Value& publisherId);
    void listenPollHandler(const ValueList& polls, const Value& userId);
    void receivePollXml(const Record& poll);
    void updatePollPublisherID(const QString& publisherId);
    void open(const Value& publisherId, const Value& userCode, const Value& pollId, const Value& account);

    const LayerContext& m_context;
};

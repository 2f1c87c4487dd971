#pragma once

#include "people/polls/createpoll.h"
#include "people/polls/pollviewer.h"

namespace people {

// What stands in a poll's window: the form that asks, or what came of it. Each poll has one of its own, which
// passes on what they say.
class PollLibrary final : public QObject, public EventTarget
{
public:
    void loadPollViewer(const PollPaper& paper);

    void setQuestionText(const QString& question) { m_question = question; }
    void afterRefreshPollResult(const QStringList& options);
    void showPollResultViewer(RecordList& answers, int participants);
    void updatePollResultViewer(RecordList& answers, int participants);

    // The presenter's side of polls, anew each time: with an empty form, or with the list of saved polls. The
    // window goes on with component().
    void loadPollComponent(const CreatePoll::Author& author);
    void loadXmlToPollComponent(const std::vector<Record>& savedPolls, const CreatePoll::Author& author,
                                bool scrollToEnd = false);
    void closePollLibrary();

    PollViewer* form() const { return m_pollViewerObj.get(); }
    CreatePoll* component() const { return m_createPollObj.get(); }
    TabViewer* results() const { return m_createPollObj ? m_createPollObj->results() : nullptr; }

private:
    CreatePoll& resultHost();
    void makeAuthor();

    QString m_question;
    std::unique_ptr<PollViewer> m_pollViewerObj;
    std::unique_ptr<CreatePoll> m_createPollObj;
};

} // namespace people

#include "people/polls/polllibrary.h"

namespace people {

void PollLibrary::loadPollViewer(const PollPaper& paper)
{
    m_pollViewerObj = std::make_unique<PollViewer>(paper);
    relay<PollSubmitByAttendee, CloseAfterSubmit>(*m_pollViewerObj, *this);
}

CreatePoll& PollLibrary::resultHost()
{
    if (!m_createPollObj) {
        m_createPollObj = std::make_unique<CreatePoll>();
        relay<BarChartViewSet, PieChartViewSet, ListViewSet>(*m_createPollObj, *this);
    }
    return *m_createPollObj;
}

void PollLibrary::makeAuthor()
{
    m_createPollObj.reset();
    resultHost().on<CloseWin>(this, [this] { raise<RemovePollComponent>(); });
    relay<PollToAttendees, PollSave, PollSaveAfterEditing, PollEditByPublisher, PollPublishByPublisher,
          PollDeleteByPublisher>(*m_createPollObj, *this);
}

void PollLibrary::loadPollComponent(const CreatePoll::Author& author)
{
    makeAuthor();
    m_createPollObj->createFreshInterFace(author);
}

void PollLibrary::loadXmlToPollComponent(const std::vector<Record>& savedPolls,
                                         const CreatePoll::Author& author, bool scrollToEnd)
{
    makeAuthor();
    m_createPollObj->createPollListView(savedPolls, author, scrollToEnd);
}

void PollLibrary::closePollLibrary()
{
    if (m_createPollObj)
        m_createPollObj->closePoll();
    else
        raise<RemovePollComponent>();
}

void PollLibrary::afterRefreshPollResult(const QStringList& options)
{
    resultHost().fillOptionsArray(options);
}

void PollLibrary::showPollResultViewer(RecordList& answers, int participants)
{
    resultHost().createPollResultViewer(answers, participants, m_question);
}

void PollLibrary::updatePollResultViewer(RecordList& answers, int participants)
{
    if (m_createPollObj)
        m_createPollObj->updatePollResultViewer(answers, participants);
}

} // namespace people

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

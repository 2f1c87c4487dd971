#include "people/polls/createpoll.h"

#include "people/polls/pollevents.h"

namespace people {

void CreatePoll::createPollResultViewer(RecordList& answers, int participants, const QString& question)
{
    if (!question.isEmpty())
        publishedQuesText = question;
    if (!m_tabBar)
        makeViewer();
    m_tabBar->updatePollResultViewer(answers, participants);
}

void CreatePoll::updatePollResultViewer(RecordList& answers, int participants)
{
    if (m_tabBar)
        m_tabBar->updatePollResultViewer(answers, participants);
}

void CreatePoll::makeViewer()
{
    m_tabBar = std::make_unique<TabViewer>();
    relay<BarChartViewSet, PieChartViewSet, ListViewSet>(*m_tabBar, *this);
    m_tabBar->setQuesText(publishedQuesText);
    m_tabBar->createBarChartResultViewer(answerCollection);
    emit changed();
}

} // namespace people

/*
 * Steers a poll through its states and raises an event for what its owner must do. Writing
 * replaces the draft, saving and publishing turn it into a document, and results go to a TabViewer
 * that is made on first use. Saved polls take a round trip: a row sets m_currentPollID, an event
 * asks the owner, and the answer comes back through methods such as newPollInEditedMode() or
 * directPublish(), which rely on what was set before.
 */
#include "people/polls/createpoll.h"

#include <utility>

namespace people {

void CreatePoll::setState(State state)
{
    m_currentPollState = state;
    emit changed();
}

void CreatePoll::createPollResultViewer(RecordList& answers, int participants, const QString& question)
{
    if (!question.isEmpty())
        publishedQuesText = question;
    showViewer();
    updatePollResultViewer(answers, participants);
}

void CreatePoll::updatePollResultViewer(RecordList& answers, int participants)
{
    if (!m_tabBar)
        return;
    m_tabBar->updatePollResultViewer(answers, participants);
    setState(POLL_RESULT_STATE);
}

void CreatePoll::showViewer()
{
    if (!m_tabBar) {
        m_tabBar = std::make_unique<TabViewer>();
        relay<BarChartViewSet, PieChartViewSet, ListViewSet>(*m_tabBar, *this);
    }
    m_tabBar->setQuesText(publishedQuesText);
    m_tabBar->createBarChartResultViewer(answerCollection);
}

void CreatePoll::createPreview()
{
    m_isPreviewShown = true;
    emit changed();
}

void CreatePoll::seeResultsClickHandler()
{
    m_isPreviewShown = false;
    emit changed();
}

void CreatePoll::createFreshInterFace(const Author& author)
{
    m_author = author;
    newPoll(false);
}

void CreatePoll::newPoll(bool fromList)
{
    // The id 0 marks a new poll, so savePoll() raises PollSave; an edited one, say 7, raises
    // PollSaveAfterEditing.
    write(fromList ? NEW_POLL_STATE : LIST_PREVIEW_STATE, {{}, {{}, {}}}, 0);
}

void CreatePoll::newPollInEditedMode(const PollPaper& poll) { write(NEW_POLL_STATE, poll, m_currentPollID); }

void CreatePoll::write(State state, const PollPaper& poll, int id)
{
    putDraftAway();
    m_draft = std::make_shared<PollDraft>(poll);
    m_currentPollID = id;
    setState(state);
}

void CreatePoll::putDraftAway()
{
    m_draft.reset();
    emit changed();
}

void CreatePoll::savePoll()
{
    // Nothing is saved while an earlier save is under way, so a second tap raises no second event.
    // A draft that finished() refuses stays open.
    const auto poll =
        m_draft && m_currentPollState != POLL_PUBLISHING_STATE ? m_draft->finished() : std::nullopt;
    if (!poll)
        return;
    // Set before the event, so that this state can't overwrite one that a listener brings about in
    // answer to it.
    setState(POLL_PUBLISHING_STATE);
    if (m_currentPollID > 0)
        hand<PollSaveAfterEditing>(poll->document(m_author.accountNumber));
    else
        hand<PollSave>(poll->document(m_author.accountNumber));
}

void CreatePoll::publishPoll()
{
    const auto poll = m_draft ? m_draft->finished() : std::nullopt;
    if (!poll)
        return;
    // Kept outside the draft, which viewWhileWaitingForPollResult() drops, because the viewer
    // shows both.
    publishedQuesText = poll->question;
    answerCollection = poll->options;
    hand<PollToAttendees>(poll->document(m_author.accountNumber));
    viewWhileWaitingForPollResult();
}

// Nobody has answered yet.
void CreatePoll::viewWhileWaitingForPollResult()
{
    showViewer();
    putDraftAway();
    setState(POLL_RESULT_STATE);
}

void CreatePoll::cancelPoll(bool stay)
{
    // Without saved polls there is no list to return to, so the window closes even if stay is set.
    if (m_savedPolls.count() == 0)
        closeWindow();
    else if (!stay)
        backToPollListView();
}

void CreatePoll::closePoll()
{
    if (m_currentPollState == LIST_PREVIEW_STATE || m_currentPollState == POLL_RESULT_STATE)
        closeWindow();
    else if (m_currentPollState == POLL_PUBLISHING_STATE)
        backToPollListView();
}

void CreatePoll::closeWindow()
{
    setState(DEFAULT_STATE);
    raise<CloseWin>();
}

void CreatePoll::createPollListView(const std::vector<Record>& polls, const Author& author, bool scrollToEnd)
{
    m_author = author;
    m_savedPolls.assign(polls);
    buildList(scrollToEnd);
}

void CreatePoll::updatePollListHandler(const std::vector<Record>& polls)
{
    m_savedPolls.assign(polls);
    buildList(false);
}

void CreatePoll::backToPollListView() { buildList(false); }

void CreatePoll::buildList(bool scrollToEnd)
{
    putDraftAway();
    m_toDelete = -1;
    m_scrollsToEnd = scrollToEnd;
    // The place is used up here: after a deletion at 120 this list starts there, and the next one
    // at 0.
    m_scrllPos = std::exchange(m_placeOfDeletion, {}).value_or(0);
    setState(LIST_PREVIEW_STATE);
    emit listBuilt();
}

void CreatePoll::editSaved(int row)
{
    m_currentPollID = idAt(row);
    hand<PollEditByPublisher>();
}

void CreatePoll::publishSaved(int row)
{
    m_currentPollID = idAt(row);
    publishedQuesText = m_savedPolls.at(row).text(u"label");
    hand<PollPublishByPublisher>();
}

void CreatePoll::directPublish(const QStringList& options)
{
    answerCollection = options;
    viewWhileWaitingForPollResult();
}

void CreatePoll::deleteSaved(int row, double scrollPosition)
{
    m_placeOfDeletion = scrollPosition;
    // Remembered for confirmDeletion(), which raises the event with this id; until then the owner
    // hears nothing.
    m_currentPollID = idAt(row);
    m_toDelete = row;
    emit changed();
}

void CreatePoll::confirmDeletion(bool meant)
{
    m_toDelete = -1;
    emit changed();
    if (meant)
        hand<PollDeleteByPublisher>();
}

} // namespace people

#include "people/polls/poll.h"

#include "base/delimited.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

enum Field { UserId = 1, PollId = 5, Option = 8 }; // of a record about the poll, or somebody's answer
constexpr QLatin1String publisherInfo("pollPublisherInfo");

} // namespace

Poll::Poll(std::unique_ptr<PollHost> host, Surroundings around)
    : m_host(std::move(host)), m_around(std::move(around)), m_fetch(m_around.scheduler, m_around.http)
{}

QUrl Poll::view() const { return QUrl(u"qrc:/Classroom/Polls/PollView.qml"_s); }

void Poll::begin(Mode mode, const QString& title)
{
    letGo();
    m_mode = mode;
    m_title = m_around.textOf(title);
    m_panel = std::make_shared<PollLibrary>();
    m_fetch.onRetry = {};
    m_fetch.onGivenUp = [this] { giveUp(); };
    m_host->log(1816);
    emit changed();
}

void Poll::close()
{
    letGo();
    emit changed();
}

void Poll::letGo()
{
    m_mode = Closed;
    m_fetch.cancel();
    m_pollTimeOut.cancel();
    m_record.reset();
    // Often the button that closes the window belongs to it.
    m_around.scheduler.post([old = std::move(m_panel)] {});
    m_panel.reset();
}

// The class must not wait for ever behind an empty window.
void Poll::giveUp()
{
    if (results())
        return; // what is known stays
    m_around.tell(m_around.textOf(u"pollNotLoaded"_s));
    if (m_mode == Question)
        raise<PollClosed>();
    else
        raise<ClosePollResultForAttendee>();
}

void Poll::openPollHandler(const Record& poll)
{
    begin(Question, u"submitLabel"_s);
    m_pollId = poll.integer(u"p_pollID");
    m_fetch.onRetry = [this] { m_host->log(1816); };
    m_fetch.onLoaded = [this](const PollPaper& paper) { showQuestion(paper); };
    m_fetch.load(m_host->pollApi(),
                 {poll.text(u"p_accNum"), poll.text(u"p_userCode"), poll.text(u"p_pollID")});
}

void Poll::showQuestion(const PollPaper& paper)
{
    m_host->log(1817);
    m_panel->loadPollViewer(paper);
    if (m_answeredPollId == m_pollId) // on a line that was dead already, and he was thanked
        form()->keepOpen(m_around.textOf(u"pollNotArrived"_s));
    m_panel->on<PollSubmitByAttendee>(this, [this](const PollSubmitByAttendee& choice) { answer(choice); });
    m_panel->on<CloseAfterSubmit>(this, [this] {
        m_host->log(1818);
        raise<PollClosed>();
    });
    emit changed();
}

void Poll::answer(const PollSubmitByAttendee& choice)
{
    if (!m_host->sendAnswer(choice.pollAttempted, m_pollId)) {
        form()->keepOpen(m_around.textOf(u"pollNotSent"_s));
        return;
    }
    m_answeredPollId = m_pollId;
    m_arrivals = m_host->pollRecord();
    if (m_arrivals)
        m_arrivals->onSync = [this](const rtmp::Sync& sync) { lookForOwnAnswer(sync); };
    m_host->log(1815, QString::number(choice.pollAttempted) + u'|');
    form()->thank();
    m_title = m_around.textOf(u"poll"_s);
    m_pollTimeOut = m_around.scheduler.after(5s, [this] { raise<PollClosed>(); });
    emit changed();
}

// Then it isn't missed, whatever becomes of the poll while the connection is lost.
void Poll::lookForOwnAnswer(const rtmp::Sync& sync)
{
    const bool hasArrived = std::ranges::any_of(sync.changes, [this](const rtmp::SlotChange& change) {
        return sameId(delimited::Fields(m_arrivals->value(change.slot).toText()).text(UserId),
                      m_host->userId());
    });
    if (!hasArrived)
        return;
    m_answeredPollId.reset();
    m_arrivals.reset();
}

void Poll::removePollViewer()
{
    m_answeredPollId.reset();
    m_arrivals.reset();
    if (m_mode == Question)
        m_host->log(1823);
}

void Poll::readValuesFromFSO()
{
    begin(Results, u"pollResult"_s);
    m_panel->on<BarChartViewSet>(this, [this] { m_host->log(1809); });
    m_panel->on<PieChartViewSet>(this, [this] { m_host->log(1810); });
    m_panel->on<ListViewSet>(this, [this] { m_host->log(1811); });
    m_fetch.onLoaded = [this](const PollPaper& paper) { showResults(paper); };
    m_prevOldPollID.clear();
    m_fetchedPollID.reset();
    m_record = m_host->pollRecord();
    if (m_record)
        m_record->onSync = [this](const rtmp::Sync& sync) { readRecord(sync); };
    if (const auto others = m_host->participants())
        connect(others.get(), &RecordList::rowsInserted, this, &Poll::somebodyCame, Qt::UniqueConnection);
}

void Poll::readRecord(const rtmp::Sync& sync)
{
    const QString sharing = u"pblRsltToAtt"_s;
    int news = 0;
    for (const rtmp::SlotChange& change : sync.changes) {
        const Value value = m_record->value(change.slot);
        if (value.isNothing() || change.slot == sharing)
            continue;
        ++news;
        const delimited::Fields fields(value.toText());
        if (change.slot == publisherInfo)
            m_prevOldPollID = fields.text(PollId);
        else
            readAnswer(fields.text(UserId), fields.text(Option));
    }
    if (news > 0) {
        // A whole class that votes at once must not ask the service anew for each vote.
        if (m_prevOldPollID != std::exchange(m_fetchedPollID, m_prevOldPollID))
            fetchResults();
        else
            answersChanged();
        if (!m_host->isAttendee())
            m_record.reset(); // answers come to a presenter by themselves
    } else if (sync.changes.size() == 1 && sync.changes.front().slot == sharing && m_host->isAttendee() &&
               !sameId(m_record->value(sharing), 1)) {
        m_record.reset();
        raise<RemovePollResultFromAtt>();
    }
}

// Who has left isn't counted. The user is: so everybody sees the same numbers as the publisher.
void Poll::readAnswer(const QString& userId, const QString& option)
{
    QString name;
    if (sameId(userId, m_host->userId())) {
        name = m_host->userName();
    } else {
        const auto others = m_host->participants();
        const int row = others ? others->indexWhere([&](const Record& entry) {
            return sameId(entry.record(u"userInfo").value(u"userID"), userId);
        })
                               : -1;
        if (row < 0)
            return;
        name = others->at(row).record(u"userInfo").text(u"userName");
    }
    removeOfflineUserInfo(userId);
    m_host->answers().append({{u"attempeterID"_s, userId}, {u"optionNum"_s, option}, {u"userName"_s, name}});
}

// Whoever left took his answer out of the count. When he is back it counts again, as for those who look at
// the results only now.
void Poll::somebodyCame(const QModelIndex&, int first, int last)
{
    if (!m_record)
        return;
    const auto others = m_host->participants();
    for (int row = first; row <= last; ++row) {
        const Value id = others->at(row).record(u"userInfo").value(u"userID");
        for (const QString& slot : m_record->slotNames()) {
            const delimited::Fields fields(m_record->value(slot).toText());
            if (slot != publisherInfo && sameId(fields.text(UserId), id))
                readAnswer(fields.text(UserId), fields.text(Option));
        }
    }
}

void Poll::fetchResults()
{
    m_fetch.load(m_host->pollApi(),
                 {m_host->account(), m_host->userCode(), m_prevOldPollID, PollPaper::MayBeMissing});
}

void Poll::showResults(const PollPaper& paper)
{
    m_host->log(1819);
    m_panel->setQuestionText(paper.question);
    m_panel->afterRefreshPollResult(paper.options);
    m_panel->showPollResultViewer(m_host->answers(), participantCount());
    emit changed();
}

// Before the options are known there is nothing to count; the answers are kept until then.
void Poll::answersChanged()
{
    if (results())
        m_panel->updatePollResultViewer(m_host->answers(), participantCount());
}

void Poll::removeOfflineUserInfo(const QString& userId)
{
    RecordList& answers = m_host->answers();
    const int row = answers.indexWhere(
        [&](const Record& answer) { return sameId(answer.value(u"attempeterID"), userId); });
    if (row >= 0)
        answers.removeAt(row);
}

// Of those who answer. In the list of the others the presenter takes the place of this user: when he is away,
// the user himself is missing.
int Poll::participantCount() const
{
    const auto others = m_host->participants();
    if (!others)
        return 0;
    const bool isPresenterHere = others->indexWhere([](const Record& entry) {
        return entry.record(u"userInfo").text(u"userType") == "p"_L1;
    }) >= 0;
    return others->count() + (m_host->isAttendee() && !isPresenterHere ? 1 : 0);
}

void Poll::closeResults()
{
    m_host->log(1822);
    raise<ClosePollResultForAttendee>();
}

void Poll::fit(qreal width, qreal height)
{
    m_wanted = {width, height};
    roomChanged();
}

// Nothing else can be touched meanwhile, so that its buttons have to be there; its middle scrolls.
void Poll::roomChanged()
{
    const QSizeF room = m_around.room();
    const QSizeF size = m_wanted.expandedTo(smallest).boundedTo(largest);
    m_around.resize(room.isEmpty() ? size : size.boundedTo(room.shrunkBy({8, 8, 8, 8})));
}

} // namespace people

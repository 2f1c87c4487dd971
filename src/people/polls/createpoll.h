#pragma once

#include "people/polls/polldraft.h"
#include "people/polls/pollevents.h"
#include "people/polls/tabviewer.h"

namespace people {

// The presenter's side of polls: writes them, keeps the list of those that were saved, and shows what came of
// one. For the class that was asked it only shows that. Where polls are kept is the business of its owner,
// who hears what is to be saved, loaded, published and deleted. No class opens more than the results yet: the
// rest of it only the gallery shows.
class CreatePoll : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a poll's window makes it")
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(people::PollDraft* draft READ draft NOTIFY changed)     // none unless a poll is written
    Q_PROPERTY(people::TabViewer* results READ results NOTIFY changed) // none before there are any
    Q_PROPERTY(QString question MEMBER publishedQuesText NOTIFY changed)
    Q_PROPERTY(QStringList options MEMBER answerCollection NOTIFY changed)
    Q_PROPERTY(bool previewShown MEMBER m_isPreviewShown NOTIFY changed) // in place of the results
    Q_PROPERTY(QAbstractItemModel* savedPolls READ savedPolls CONSTANT)  // id and label
    // The row that goes, once the user agrees; -1: none.
    Q_PROPERTY(int toDelete MEMBER m_toDelete NOTIFY changed)
    // Where the list of saved polls begins: at its end, or so far down.
    Q_PROPERTY(bool scrollsToEnd MEMBER m_scrollsToEnd NOTIFY listBuilt)
    Q_PROPERTY(double scrllPos MEMBER m_scrllPos NOTIFY listBuilt)
public:
    enum State {
        DEFAULT_STATE = -1,
        LIST_PREVIEW_STATE,    // the saved polls; or the first one is written, where there are none
        NEW_POLL_STATE,        // a poll is written
        POLL_PUBLISHING_STATE, // it was handed over to be saved
        POLL_RESULT_STATE
    };
    Q_ENUM(State)
    struct Author
    {
        int clientID = 0;
        QString accountNumber;
    };

    // Results.
    void fillOptionsArray(const QStringList& options) { answerCollection = options; }
    // With the question, unless it is known.
    void createPollResultViewer(RecordList& answers, int participants, const QString& question);
    void updatePollResultViewer(RecordList& answers, int participants);
    Q_INVOKABLE void createPreview(); // what the class sees
    Q_INVOKABLE void seeResultsClickHandler();
    void EndPollHandler() { setState(DEFAULT_STATE); }

    // Writing.
    void createFreshInterFace(const Author& author);
    Q_INVOKABLE void newPoll(bool fromList);
    void newPollInEditedMode(const PollPaper& poll); // the saved one that was asked for
    Q_INVOKABLE void savePoll();
    Q_INVOKABLE void publishPoll();
    Q_INVOKABLE void cancelPoll(bool stay = false);
    void closePoll();

    // The saved ones: records of id and label.
    void createPollListView(const std::vector<Record>& polls, const Author& author, bool scrollToEnd = false);
    void updatePollListHandler(const std::vector<Record>& polls);
    void backToPollListView();
    Q_INVOKABLE void editSaved(int row);
    Q_INVOKABLE void publishSaved(int row);
    // Asks first. The list that comes without the poll stands where this one did.
    Q_INVOKABLE void deleteSaved(int row, double scrollPosition = 0);
    Q_INVOKABLE void confirmDeletion(bool meant);
    void directPublish(const QStringList& options); // of the saved poll that was to be published

    QStringList answerCollection; // the texts of the options
    QString publishedQuesText;
    State state() const { return m_currentPollState; }
    PollDraft* draft() const { return m_draft.get(); }
    TabViewer* results() const { return m_tabBar.get(); }

signals:
    void changed();
    void listBuilt();

private:
    void setState(State state);
    void write(State state, const PollPaper& poll, int id);
    void putDraftAway();
    void buildList(bool scrollToEnd);
    void showViewer();
    void viewWhileWaitingForPollResult();
    void closeWindow();
    template <class Event>
    void hand(const QString& document = {})
    {
        raise(Event{{.pollUserID = m_author.clientID, .pollID = m_currentPollID, .xmlDoc = document}});
    }
    int idAt(int row) const { return m_savedPolls.at(row).integer(u"id"); }
    QAbstractItemModel* savedPolls() { return &m_savedPolls; }

    Author m_author;
    State m_currentPollState = DEFAULT_STATE;
    int m_currentPollID = 0; // that is edited or published; 0: a new one
    std::shared_ptr<PollDraft> m_draft;
    std::unique_ptr<TabViewer> m_tabBar;
    RecordList m_savedPolls{{QStringLiteral("id"), QStringLiteral("label")}};
    bool m_isPreviewShown = false;
    int m_toDelete = -1;
    bool m_scrollsToEnd = false;
    double m_scrllPos = 0;
    std::optional<double> m_placeOfDeletion; // until the next list
};

} // namespace people

#pragma once

#include "classroom/windows.h"
#include "people/polls/pollfetch.h"
#include "people/polls/pollhost.h"
#include "people/polls/polllibrary.h"

#include <QSizeF>

namespace people {

// The window over the class that asks the question of a poll, or shows what the class has answered.
class Poll final : public QObject, public IPoll
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the classroom makes it")
    Q_PROPERTY(QString title MEMBER m_title NOTIFY changed)
    Q_PROPERTY(bool showsResults READ showsResults NOTIFY changed)
    Q_PROPERTY(people::PollViewer* form READ form NOTIFY changed)      // none before the question is here
    Q_PROPERTY(people::TabViewer* results READ results NOTIFY changed) // the same
public:
    struct Surroundings
    {
        Scheduler& scheduler;
        HttpClient& http;
        std::function<QString(const QString& key)> textOf;
        std::function<void(const QString& message)>
            tell;                     // when the window goes without having shown anything
        std::function<QSizeF()> room; // that the class has; none before it is on view
        std::function<void(const QSizeF& size)> resize;
    };
    static constexpr QSizeF smallest{400, 300}, largest{700, 600};

    Poll(std::unique_ptr<PollHost> host, Surroundings around);

    QUrl view() const override;
    QObject* object() override { return this; }
    void openPollHandler(const Record& poll) override;
    void readValuesFromFSO() override;
    void close() override;
    bool isOpen() const override { return m_mode != Closed; }

    // What the class says.
    void removePollViewer();                           // the presenter has ended the poll
    void removeOfflineUserInfo(const QString& userId); // he left, and his answer with him
    void answersChanged();
    void roomChanged();

    Q_INVOKABLE void fit(qreal width, qreal height); // the view needs so much
    Q_INVOKABLE void closeResults();

signals:
    void changed();

private:
    enum Mode { Closed, Question, Results };

    void begin(Mode mode, const QString& title);
    void giveUp();
    void letGo();
    void showQuestion(const PollPaper& paper);
    void answer(const PollSubmitByAttendee& choice);
    void lookForOwnAnswer(const rtmp::Sync& sync);

    void readRecord(const rtmp::Sync& sync);
    void readAnswer(const QString& userId, const QString& option);
    void somebodyCame(const QModelIndex&, int first, int last);
    void fetchResults();
    void showResults(const PollPaper& paper);
    int participantCount() const;

    void setTitle(const QString& key);
    bool showsResults() const { return m_mode == Results; }
    PollViewer* form() const { return m_panel ? m_panel->form() : nullptr; }
    TabViewer* results() const { return m_panel ? m_panel->results() : nullptr; }

    const std::unique_ptr<PollHost> m_host;
    const Surroundings m_around;
    QSizeF m_wanted;
    Mode m_mode = Closed;
    QString m_title;
    int m_pollId = 0;                    // that is asked
    std::optional<int> m_answeredPollId; // until it ends, or the answer has arrived
    QString m_prevOldPollID;             // whose results are shown
    std::optional<QString> m_fetchedPollID;
    PollFetch m_fetch;
    std::shared_ptr<PollLibrary> m_panel; // none while closed
    std::unique_ptr<rtmp::SharedObject> m_record;
    std::unique_ptr<rtmp::SharedObject> m_arrivals; // where answers show once the server has them
    Timer m_pollTimeOut;
};

// For the code that puts a class together.
std::unique_ptr<IPoll> makePoll(const WindowContext& context);

} // namespace people

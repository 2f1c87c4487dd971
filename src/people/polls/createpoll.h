#pragma once

#include "people/polls/tabviewer.h"

namespace people {

// Shows what came of a poll.
class CreatePoll : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a poll's window makes it")
    Q_PROPERTY(people::TabViewer* results READ results NOTIFY changed) // none before there are any
public:
    void fillOptionsArray(const QStringList& options) { answerCollection = options; }
    // The first time with the question; an empty one keeps what is known.
    void createPollResultViewer(RecordList& answers, int participants, const QString& question);
    void updatePollResultViewer(RecordList& answers, int participants);

    QStringList answerCollection; // the texts of the options
    QString publishedQuesText;
    TabViewer* results() const { return m_tabBar.get(); }

signals:
    void changed();

private:
    void makeViewer();

    std::unique_ptr<TabViewer> m_tabBar;
};

} // namespace people

#pragma once

#include "base/events.h"
#include "base/recordlist.h"

#include <QtQml/qqmlregistration.h>

namespace people {

// What the class has answered so far: as bars, as a pie and voter by voter.
class TabViewer : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the results of a poll bring it")
    Q_PROPERTY(QString question MEMBER m_question NOTIFY changed)
    // An entry for each option: text, optionNumUsers (its votes), optionAttempted (per cent of the
    // class) and percent (the same, to be read).
    Q_PROPERTY(QAbstractItemModel* options READ options CONSTANT)
    Q_PROPERTY(QList<int> votes READ votes NOTIFY changed) // of each option
    Q_PROPERTY(int answers READ answerCount NOTIFY changed)
    Q_PROPERTY(View view READ view WRITE setView NOTIFY viewChanged)
    Q_PROPERTY(int filter MEMBER m_filter NOTIFY votersChanged) // an option, or 0: all voters
    Q_PROPERTY(QAbstractItemModel* voters READ voters NOTIFY votersChanged)
public:
    enum View { Bars, Pie, Voters };
    Q_ENUM(View)

    TabViewer();

    void setQuesText(const QString& question);
    void createBarChartResultViewer(const QStringList& options); // nobody has answered yet
    // Counts anew. The answers are followed: a voter who goes leaves the list at once.
    void updatePollResultViewer(RecordList& answers, int participants);

    Q_INVOKABLE void chooseFilter(int option); // the chosen one again: all
    Q_INVOKABLE QString textOf(int option) const;

    View view() const { return m_view; }
    void setView(View view);
    QAbstractItemModel* options() { return &m_options; }
    QAbstractItemModel* voters();
    QList<int> votes() const;
    int answerCount() const { return m_answerCount; }

signals:
    void changed();
    void viewChanged();
    void votersChanged();
    void counted();

private:
    void narrow();

    QString m_question;
    RecordList m_options;
    QPointer<RecordList> m_answers;
    RecordList m_ofOption; // the voters of the chosen option, at the last count
    int m_answerCount = 0;
    int m_filter = 0;
    View m_view = Bars;
};

} // namespace people

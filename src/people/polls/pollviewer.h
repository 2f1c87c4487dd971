#pragma once

#include "base/events.h"
#include "people/polls/pollevents.h"
#include "people/polls/pollpaper.h"

#include <QtQml/qqmlregistration.h>

namespace people {

// The form on which a user answers a poll. It says what was chosen, and waits until somebody says that the
// answer went out.
class PollViewer final : public QObject, public EventTarget
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each poll brings its own")
    Q_PROPERTY(QString question READ question CONSTANT)
    Q_PROPERTY(QStringList options READ options CONSTANT)
    Q_PROPERTY(int chosen MEMBER m_chosen NOTIFY changed) // from 1 on
    Q_PROPERTY(bool canSubmit READ canSubmit NOTIFY changed)
    Q_PROPERTY(bool answered MEMBER m_isAnswered NOTIFY changed)
    Q_PROPERTY(QString notice MEMBER m_notice NOTIFY changed)
public:
    explicit PollViewer(PollPaper paper) : m_paper(std::move(paper)) {}

    Q_INVOKABLE void choose(int option);
    Q_INVOKABLE void submit();
    Q_INVOKABLE void close() { raise<CloseAfterSubmit>(); }

    void thank();                          // the answer is on its way
    void keepOpen(const QString& because); // it is not

signals:
    void changed();

private:
    QString question() const { return m_paper.question; }
    QStringList options() const { return m_paper.options; }
    bool canSubmit() const { return m_chosen > 0 && !m_isAnswered; }

    const PollPaper m_paper;
    QString m_notice;
    int m_chosen = 0;
    bool m_isAnswered = false;
};

} // namespace people

#pragma once

#include "people/polls/poll.h"

#include <QtQml/qqmlregistration.h>

// A poll in a class that never was: `window` is the real one. Import Classroom.Samples.
class SamplePoll : public QObject
{
    Q_OBJECT
    Q_PROPERTY(QObject* window READ window CONSTANT)
    Q_PROPERTY(QObject* author READ author CONSTANT) // the presenter's side
    Q_PROPERTY(QSizeF size MEMBER m_size NOTIFY resized)
public:
    SamplePoll();
    ~SamplePoll() override;

    Q_INVOKABLE void ask(const QString& question, const QStringList& options);
    Q_INVOKABLE void wait(); // the question doesn't come
    // So many votes for each option, in a class of so many.
    Q_INVOKABLE void share(const QString& question, const QStringList& options, const QList<int>& votes,
                           int participants);

    Q_INVOKABLE void edit(const QString& question, const QStringList& options);
    Q_INVOKABLE void list(const QStringList& questions);

signals:
    void resized();

private:
    struct Class;
    QObject* window();
    QObject* author() { return &m_author; }

    const std::unique_ptr<Class> m_class;
    QSizeF m_size{400, 300};
    people::Poll m_window;
    people::CreatePoll m_author;
};

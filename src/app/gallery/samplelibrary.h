#pragma once

#include "content/library/contentlibmediator.h"
#include "practice/server/practiceroom.h"

// The library of the practice classroom, for samples that show it. Import Classroom.Samples.
class SampleLibrary : public QObject
{
    Q_OBJECT
    Q_PROPERTY(ContentLibMediator* library READ library CONSTANT)
public:
    SampleLibrary();

    ContentLibMediator* library() { return &m_library; }
    Q_INVOKABLE void tapFolders(const QList<int>& rows);
    Q_INVOKABLE void search(const QString& text);
    Q_INVOKABLE void breakDown(); // nobody answers any more

private:
    ManualScheduler m_time;
    practice::PracticeRoom m_room{m_time};
    ContentLibMediator m_library;
};

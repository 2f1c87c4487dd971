#pragma once

#include "people/chat/chatcontainer.h"
#include "people/list/attendeelistlayer.h"

// A chat with some messages in it, for samples that show one. Import Classroom.Samples.
class SampleChat : public QObject
{
    Q_OBJECT
    Q_PROPERTY(people::ChatContainer* window READ window CONSTANT)
public:
    SampleChat();

    people::ChatContainer* window() { return &m_window; }
    Q_INVOKABLE void talk();
    Q_INVOKABLE void notice();   // somebody writes in private
    Q_INVOKABLE void farewell(); // and somebody else, who has left since
    Q_INVOKABLE void block() { m_window.blockedByPresenterHandler(); }
    Q_INVOKABLE void maximize() { m_window.setMaximized(true); }

private:
    void say(int id, const QString& name, const QString& words,
             const QString& to = people::ChatRecord::everybody);

    ManualScheduler m_time;
    rtmp::MemoryObjects m_objects{m_time};
    people::ChatContainer m_window;
    int m_count = 0;
};

// A list with everybody in it who looks different.
class SampleAttendees : public QObject
{
    Q_OBJECT
    Q_PROPERTY(people::AttendeeListLayer* window READ window CONSTANT)
public:
    SampleAttendees();

    people::AttendeeListLayer* window() { return &m_window; }
    Q_INVOKABLE void show(bool asPresenter, int count); // of the others

private:
    std::shared_ptr<RecordList> m_participants = std::make_shared<RecordList>();
    people::AttendeeListLayer m_window;
};

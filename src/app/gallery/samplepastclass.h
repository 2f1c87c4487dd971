#pragma once

#include "practice/archive/pastlessons.h"
#include "recording/chat/chatcontainer.h"
#include "recording/documents/session.h"

// A past class of the practice classroom at one of its moments.
class SamplePastClass : public QObject
{
    Q_OBJECT
    Q_PROPERTY(recording::ChatContainer* chat READ chat CONSTANT)
public:
    Q_INVOKABLE void openLesson(int second);
    Q_INVOKABLE void openQuiz(int second); // much is said in it

private:
    recording::ChatContainer* chat() { return &m_chat; }
    void open(const practice::PastLesson& lesson, int second);

    recording::Session m_session;
    recording::ChatContainer::Documents m_documents;
    recording::ChatContainer m_chat{m_documents};
};

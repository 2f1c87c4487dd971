#pragma once

#include "practice/archive/pastlessons.h"
#include "recording/chat/chatcontainer.h"
#include "recording/documents/session.h"
#include "recording/windows/playbackwindows.h"
#include "shell/texts.h"

// A past class of the practice classroom at one of its moments.
class SamplePastClass : public QObject
{
    Q_OBJECT
    Q_PROPERTY(recording::ChatContainer* chat READ chat CONSTANT)
    Q_PROPERTY(recording::PlaybackWindows* windows READ windows CONSTANT)
public:
    Q_INVOKABLE void openLesson(int second);
    Q_INVOKABLE void openQuiz(int second); // much is said in it

    Q_INVOKABLE void showFilm();
    Q_INVOKABLE void hoverFilm();       // with the mouse, once its window is small
    Q_INVOKABLE void load(int percent); // into the film's window
    Q_INVOKABLE void failToLoad(const QString& reason);
    Q_INVOKABLE void settle() { m_time.advance(std::chrono::seconds(3)); } // what moves has arrived

private:
    recording::ChatContainer* chat() { return &m_chat; }
    recording::PlaybackWindows* windows() { return &m_windows; }
    void open(const practice::PastLesson& lesson, int second);

    recording::Session m_session;
    recording::ChatContainer::Documents m_documents;
    recording::ChatContainer m_chat{m_documents, {}};
    ManualScheduler m_time;
    recording::PlaybackWindows m_windows{m_time, Texts::bundle(), true};
};

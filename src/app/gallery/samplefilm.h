#pragma once

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/display/displaycomp.h"
#include "practice/machine/practiceplatform.h"

// The player of films and sounds on the practice classroom's library, at any moment of a film.
class SampleFilm : public QObject
{
    Q_OBJECT
    Q_PROPERTY(mediaplayer::DisplayComp* player READ player CONSTANT)
public:
    SampleFilm();

    Q_INVOKABLE void be(const QString& type, bool mayWrite); // "p" is a presenter
    Q_INVOKABLE void play(int file, int second);             // of the library
    Q_INVOKABLE void pause() { m_player.pausePlayer(); }
    Q_INVOKABLE void connect(); // to a server that takes its time
    Q_INVOKABLE void fillLibrary();

private:
    mediaplayer::DisplayComp* player() { return &m_player; }

    PracticePlatform m_outside;
    mediaplayer::CommonEventDispatcher m_reports;
    mediaplayer::DisplayComp m_player;
};

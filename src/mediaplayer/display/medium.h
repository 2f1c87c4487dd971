#pragma once

#include <QString>

class Scheduler;
class Texts;

namespace mediaplayer {

class CommonEventDispatcher;
class MediaScreen;
class PlaybackControls;

// Where a film is shown and who hears of it.
struct Stage
{
    Scheduler& scheduler;
    const Texts& texts;
    MediaScreen& screen;
    PlaybackControls& controls;
    CommonEventDispatcher& reports;
};

// What is being played: a file of the media server or a video of the video service. It keeps the controls in
// step, and reports what it does by itself: its progress and its end.
class Medium
{
public:
    struct Name
    {
        QString link, label, kind, subType;
    };

    Medium(const Stage& stage, const Name& name) : m_stage(stage), m_name(name) {}
    virtual ~Medium() = default;

    virtual void play() = 0;
    virtual void pause() = 0;
    virtual void seek(double second) = 0; // playing or paused as before
    // Towards the others without asking anybody: on in what has come, or back by standing still for so long.
    virtual bool shift(double /*seconds*/) { return false; } // false: not now
    // That place will be there, though nobody asks for it.
    virtual bool isComing(double /*second*/) const { return true; }
    virtual void setMuted(bool muted) = 0;
    virtual void setVolume(double volume) = 0;   // 0 to 10, while it isn't muted
    virtual void setFollowed(bool followed) = 0; // not by the slider while the user has it under his finger
    virtual bool seekByUser(int second);         // false: not now
    virtual void tryAgain() = 0;                 // after an error
    virtual int total() const = 0;               // in whole seconds
    virtual double elapsed() const { return m_position; }
    virtual bool isWaiting() const { return false; } // to play on, once more of it has come

    const Name& name() const { return m_name; }
    int position() const { return m_position; } // in whole seconds, as last shown

protected:
    void moveTo(int position); // others hear of it every few seconds
    void begin(int position);  // from here

    Stage m_stage;
    Name m_name;

private:
    int m_position = 0;
    int m_reported = -1; // nothing yet
};

} // namespace mediaplayer

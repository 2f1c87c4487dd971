#pragma once

#include "base/events.h"

#include <QString>

namespace mediaplayer {

// Where every player of films and sounds reports what the user did to a film and what the film did. All
// players hear of it, read these fields and tell their own windows. Each report leaves alone the fields that
// it doesn't name.
class CommonEventDispatcher final : public EventTarget
{
public:
    // The one of live classes, which keeps its last values from class to class. A player that no class
    // shares, such as that of a past class, reports to one of its own.
    static CommonEventDispatcher& getInstance();

    int seekTime = 0;
    QString ytLink; // address of the film
    QString playerLoaded;
    QString mediaLabel;
    QString libSubType;
    int timeElapsed = 0;
    int totalTime = 0;
    QString medAct; // "play" or "pause"
    bool isFullScreen = false;
    QString volChange; // "m" or "um"

    void updateSeekValue(int second, const QString& link, const QString& label, const QString& kind);
    void progressChangeHandler(int elapsed, int total, const QString& link, const QString& label,
                               const QString& kind, const QString& subType);
    void mediaActionChangeHandler(const QString& action, const QString& link, const QString& label,
                                  int elapsed, const QString& kind, const QString& subType);
    void muteUnmuteChange(const QString& state, int elapsed, const QString& link, const QString& label,
                          const QString& kind);
    void videoEndHandler(const QString& link, const QString& label, const QString& kind);
    // No player calls these yet, and nobody listens to what they raise.
    void playStartHandler(const QString& link, const QString& kind, const QString& label,
                          const QString& subType, int elapsed);
    void stateChangeHandler(const QString& state, int elapsed); // "f" is the full screen
    void setErrorEntry(const QString& link);

private:
    void name(const QString& link, const QString& label, const QString& kind);
};

// What it raises.
namespace reports {

struct PlayStart
{
    static constexpr auto name = "playStart";
};
struct SeekUpdate
{
    static constexpr auto name = "seekUpdate";
};
struct ProgUpdate
{
    static constexpr auto name = "progUpdate";
};
struct MediaAction
{
    static constexpr auto name = "mediaAction";
};
struct FullScreen
{
    static constexpr auto name = "fullScreen";
};
struct VolUpdate
{
    static constexpr auto name = "volUpdate";
};
struct VideoEnd
{
    static constexpr auto name = "videoEnd";
};
struct YtError
{
    static constexpr auto name = "ytError";
};

} // namespace reports

} // namespace mediaplayer

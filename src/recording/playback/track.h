#pragma once

#include "recording/documents/session.h"

namespace recording {

// What follows the records of a past class: the board, the chat, a film, somebody's screen.
//
// Playing and jumping go the same way, so that both show the same: open() a tab, apply() what has happened in
// it, show() the moment. A jump forwards within a tab only applies what lies between.
class Track
{
public:
    virtual ~Track() = default;

    virtual void open(const Tab& tab) = 0; // as it was when the tab came on show
    // The next one of the tab, whether it concerns this track or not.
    virtual void apply(const EventRecord& record) = 0;
    virtual void show(Time now) = 0; // all that has happened until then has been applied
    // Comes before each jump, and so when a lost server is back: what failed, has ended or was changed by
    // this user alone is tried again.
    virtual void beginAnew() {}
    // The recording is over: films and shared screens go, what was written stays. Then open() follows, or
    // nothing.
    virtual void end() {}
    virtual void close() {} // the recording is being left

    virtual void setMuted(bool) {} // also what begins later

    // Where the streams are that this track plays; nothing while it plays none. The clock follows them, so
    // that the board stays with the voices. Asked only while the gate runs.
    virtual std::optional<Time> time() const { return {}; }

    // When it next has a stream to play, `now` while it has. Nothing: never again.
    virtual std::optional<Time> nextStream(Time /*now*/) const { return {}; }

    // The state as text. Two players at the same moment of a recording tell the same, however they came
    // there.
    virtual QString describe() const = 0;
};

} // namespace recording

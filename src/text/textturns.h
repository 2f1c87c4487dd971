#pragma once

#include "base/scheduler.h"
#include "text/textnode.h"

namespace text {

// A text that may have to wait for its turn.
struct LateText
{
    std::weak_ptr<const void> box; // when it has gone, nobody waits any more
    std::function<void()> layOut;  // takes its time
    std::function<void()> show;
};

// Hundreds of long texts, laid out at once, would stop the client for seconds. What one turn of the event
// loop has no time for waits until somebody sees its place, and comes together with others a few turns later.
class TextTurns
{
public:
    explicit TextTurns(Scheduler& time) : m_time(time) {}

    void add(const LateText& text, TextNode& node, QSizeF size);

    // For who lays out a text only when it is seen.
    bool hasTime();
    void wait(const LateText& text);

private:
    void goOn();

    Scheduler& m_time;
    std::vector<LateText> m_seen;
    std::vector<LateText> m_batch; // shown together: each time the board there is painted anew
    size_t m_laidOut = 0;          // of the batch
    Scheduler::Duration m_begin{}; // of this turn
    Timer m_nextTurn;
};

} // namespace text

#pragma once

#include "base/scheduler.h"
#include "text/textnode.h"

namespace text {

// A text that may have to wait for its turn.
struct LateText
{
    std::weak_ptr<const void> box; // when it has gone, nobody waits any more
    std::function<Flow()> read;
    std::function<void(const Flow&)> layOut; // takes its time
    std::function<void()> show;
};

// Hundreds of long texts, laid out at once, would stop the client for seconds, and so would one that needs
// many fonts: to find each takes longer than the text itself. What one turn of the event loop has no time for
// waits until somebody sees its place, and comes together with others a few turns later.
class TextTurns
{
public:
    explicit TextTurns(Scheduler& time) : m_time(time) {}

    void add(const LateText& text, TextNode& node, QSizeF size);

private:
    struct Work
    {
        LateText text;
        std::optional<Flow> flow;  // once it is read
        std::vector<Flow> letters; // whose fonts are still to be found
    };
    bool hasTime();
    bool finish(Work& work); // false: there was no time for all of it
    void goOn();

    Scheduler& m_time;
    std::vector<Work> m_seen;
    std::vector<Work> m_batch;     // shown together: each time the board there is painted anew
    size_t m_laidOut = 0;          // of the batch
    Scheduler::Duration m_begin{}; // of this turn
    Timer m_nextTurn;
};

} // namespace text

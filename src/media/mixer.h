#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "media/sound.h"

#include <vector>

namespace media {

// Where the sound of the program goes.
class SoundOutput
{
public:
    virtual ~SoundOutput() = default;
    virtual void write(const Block& block) = 0;                      // takes it at once, or drops it
    virtual std::chrono::milliseconds latency() const { return {}; } // until a written block is heard
};

// Who listens to a microphone must know what the loudspeaker says.
struct BlockPlayed
{
    static constexpr auto name = "blockPlayed";
    const Block& block;
};

// Lets time pass for all that plays, block by block, and adds up what is heard. The scheduler drives it and
// not the sound card, so that a class goes on without one.
class Mixer
{
public:
    class Voice
    {
    public:
        // Time goes on by one block. True when there is something to hear in it. The voice may leave, and so
        // may others.
        virtual bool playBlock(Block& block, std::chrono::milliseconds latency) = 0;
        // At most one, of those that are due now. False: there is none.
        virtual bool decodePicture() = 0;
        double volume = 1;

    protected:
        ~Voice() = default;
    };

    Mixer(Scheduler& scheduler, SoundOutput& output) : m_scheduler(scheduler), m_output(output) {}
    void join(Voice& voice);
    void leave(Voice& voice);
    Scheduler& scheduler() { return m_scheduler; }

    EventTarget played; // raises BlockPlayed

private:
    void advance();
    void playBlock();
    void decodeLater();
    void decodeNext();

    Scheduler& m_scheduler;
    SoundOutput& m_output;
    std::vector<Voice*> m_voices; // those that left meanwhile are null until the block is over
    Scheduler::Duration m_played{0};
    Timer m_tick; // only while somebody plays
    Timer m_pictures;
    size_t m_lastSeen = 0; // whose picture was decoded last
};

} // namespace media

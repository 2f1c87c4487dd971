#pragma once

#include "base/scheduler.h"
#include "media/mixer.h"
#include "media/soundreserve.h"

#include <QAudioSink>

namespace media {

// Takes sound as it is made. Without a device, or when the sound server ends, it looks for one again now and
// then; everything else goes on meanwhile.
class Loudspeaker final : public SoundOutput
{
public:
    explicit Loudspeaker(Scheduler& scheduler) : m_scheduler(scheduler) {}
    ~Loudspeaker() override { close(); }

    void write(const Block& block) override;
    std::chrono::milliseconds latency() const override;
    bool close(); // true when it was ever open

private:
    bool open();

    Scheduler& m_scheduler;
    std::unique_ptr<QAudioSink> m_sink;
    QIODevice* m_device = nullptr; // into which one writes; the sink's
    bool m_wasOpen = false;
    SoundReserve m_reserve;
    Scheduler::Duration m_written{-1h};
    Timer m_rest; // until the next try
    Timer m_idle; // closes it when nothing has played for a while
};

} // namespace media

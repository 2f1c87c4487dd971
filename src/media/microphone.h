/*
 * Offers a microphone whose sound leaves as events in pieces of fixed size. Recorded samples
 * arrive through the callbacks of the source it owns, played blocks through hear(); the echo
 * suppression brings both together. The mode is read anew for each piece, so a change counts from
 * the next one on.
 */
#pragma once

#include "base/events.h"
#include "base/scheduler.h"
#include "media/hardware.h"

#include <deque>

namespace media {

constexpr size_t voiceSize = 320; // samples of a piece: 20 ms
using VoicePiece = std::array<qint16, voiceSize>;

struct VoiceTaken
{
    static constexpr auto name = "voiceTaken";
    // Refers to a local of the raising method; who keeps the sound must copy it.
    const VoicePiece& piece;
};

// Takes out of a microphone's sound what the loudspeaker says. Needs 5 ms of a core for each second.
class EchoSuppression
{
public:
    EchoSuppression();
    // Defined where Libraries is complete, as unique_ptr needs it.
    ~EchoSuppression();
    void hear(const Block& played);
    void clean(VoicePiece& piece);

private:
    struct Libraries;
    std::unique_ptr<Libraries> m_libraries;
    std::deque<VoicePiece> m_played; // what the microphone may pick up next
};

class LocalMicrophone final : public Microphone, public EventTarget
{
public:
    LocalMicrophone(Scheduler& scheduler, QString name, std::unique_ptr<VoiceSource> source,
                    const MicrophoneMode& mode);

    QString name() const override { return m_name; }
    void setMode(const MicrophoneMode& mode) override { m_mode = mode; }
    MicrophoneMode mode() const override { return m_mode; }
    double activityLevel() const override { return m_level; }
    DeviceState state() const override { return m_state; }

    void hear(const Block& played);
    const Lifetime& life() const { return m_life; }

private:
    void take(std::span<const qint16> samples);
    void finish(VoicePiece piece);
    void enter(DeviceState state);
    void watch();

    Scheduler& m_scheduler;
    QString m_name;
    MicrophoneMode m_mode;
    DeviceState m_state = DeviceState::Running;
    double m_level = 0;
    VoicePiece m_piece{};
    // Below voiceSize between deliveries.
    size_t m_filled = 0;
    EchoSuppression m_echo;
    Timer m_silence;
    // Declared after the members its callbacks use, so it is destroyed before them.
    std::unique_ptr<VoiceSource> m_source;
    Lifetime m_life;
};

} // namespace media

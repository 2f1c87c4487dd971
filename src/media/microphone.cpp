/*
 * Cuts what a source delivers into pieces of fixed size, takes the played sound out of them if the
 * mode asks for it, applies the gain and raises each one as an event. The echo suppression pairs
 * two streams: hear() queues played sound at the voice rate, and clean() uses up one queued piece
 * for each recorded one. Each delivery also sets the watch for silence anew.
 */
#include "media/microphone.h"

#include <algorithm>
#include <speex/speex_echo.h>
#include <speex/speex_preprocess.h>
#include <speex/speex_resampler.h>

namespace media {

namespace {

constexpr auto patience = 3s; // with a microphone that gives nothing
// In samples: 16000 / 4 = 4000, a quarter of a second.
constexpr int longestEcho = voiceRate / 4;
constexpr size_t mostPlayed = 10;
// The gain that leaves samples as they are; 100 doubles them.
constexpr double plainGain = 50;

} // namespace

struct EchoSuppression::Libraries
{
    Libraries()
    {
        int rate = voiceRate;
        speex_echo_ctl(echo, SPEEX_ECHO_SET_SAMPLING_RATE, &rate);
        speex_preprocess_ctl(rest, SPEEX_PREPROCESS_SET_ECHO_STATE, echo);
    }
    Libraries(const Libraries&) = delete;
    Libraries& operator=(const Libraries&) = delete;
    ~Libraries()
    {
        // It was given the echo state, so it goes first.
        speex_preprocess_state_destroy(rest);
        speex_echo_state_destroy(echo);
        speex_resampler_destroy(resampler);
    }
    SpeexEchoState* echo = speex_echo_state_init(voiceSize, longestEcho);
    SpeexPreprocessState* rest = speex_preprocess_state_init(voiceSize, voiceRate);
    SpeexResamplerState* resampler = speex_resampler_init(1, soundRate, voiceRate, 3, nullptr);
};

EchoSuppression::EchoSuppression() : m_libraries(std::make_unique<Libraries>()) {}
EchoSuppression::~EchoSuppression() = default;

void EchoSuppression::hear(const Block& played)
{
    std::array<qint16, blockSize> both;
    std::transform(played.begin(), played.end(), both.begin(),
                   [](Sample sample) { return qint16((sample.left + sample.right) / 2); });
    VoicePiece piece{};
    auto size = spx_uint32_t(both.size()), room = spx_uint32_t(piece.size());
    speex_resampler_process_int(m_libraries->resampler, 0, both.data(), &size, piece.data(), &room);
    m_played.push_back(piece);
    if (m_played.size() > mostPlayed) // the microphone stands still
        m_played.pop_front();
}

void EchoSuppression::clean(VoicePiece& piece)
{
    // With nothing queued, silence stands in for the played sound, and the piece still passes
    // through both steps.
    VoicePiece played{}, clean;
    if (!m_played.empty()) {
        played = m_played.front();
        m_played.pop_front();
    }
    speex_echo_cancellation(m_libraries->echo, piece.data(), played.data(), clean.data());
    speex_preprocess_run(m_libraries->rest, clean.data());
    piece = clean;
}

LocalMicrophone::LocalMicrophone(Scheduler& scheduler, QString name, std::unique_ptr<VoiceSource> source,
                                 const MicrophoneMode& mode)
    : m_scheduler(scheduler), m_name(std::move(name)), m_mode(mode), m_source(std::move(source))
{
    m_source->onSamples = [this](std::span<const qint16> samples) { take(samples); };
    m_source->onState = [this](DeviceState state) { enter(state); };
    watch();
}

void LocalMicrophone::watch()
{
    m_silence = m_scheduler.after(patience, [this] {
        // Another state, reported by the source, isn't overwritten.
        if (m_state == DeviceState::Running)
            enter(DeviceState::Stalled);
    });
}

void LocalMicrophone::enter(DeviceState state)
{
    if (std::exchange(m_state, state) == state)
        return;
    // Called through a copy, so that the handler may replace onState.
    if (const auto report = onState)
        report(state);
}

void LocalMicrophone::hear(const Block& played)
{
    if (m_mode.suppressEcho)
        m_echo.hear(played);
}

void LocalMicrophone::take(std::span<const qint16> samples)
{
    watch();
    const auto life = m_life.watch();
    // With 200 samples waiting and 500 coming, 120 complete the first piece, 320 make the second
    // and 60 wait for the next call.
    while (!samples.empty()) {
        const size_t count = std::min(samples.size(), voiceSize - m_filled);
        std::copy_n(samples.begin(), count, m_piece.begin() + std::ptrdiff_t(m_filled));
        samples = samples.subspan(count);
        m_filled += count;
        if (m_filled < voiceSize)
            break;
        m_filled = 0;
        finish(m_piece);
        // A handler of the event may have destroyed this microphone, so no member is touched after
        // that.
        if (life.expired())
            return;
    }
    enter(DeviceState::Running);
}

void LocalMicrophone::finish(VoicePiece piece)
{
    if (m_mode.suppressEcho)
        m_echo.clean(piece);
    // Limited before it is narrowed: 20000 at gain 100 gives 40000 and becomes 32767 instead of
    // wrapping round.
    for (qint16& sample : piece)
        sample = qint16(std::clamp(sample * m_mode.gain / plainGain, -32768., 32767.));
    // Rises at once and falls by at most a tenth a piece: 0.5 is followed by at least 0.45.
    m_level = std::max(loudness(piece), m_level * 0.9);
    raise(VoiceTaken{piece});
}

} // namespace media

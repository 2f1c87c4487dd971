/*
 * Turns elapsed time into sound: a repeating timer makes as many blocks as the clock has moved on,
 * adds up the voices and hands the sum to the output and to listeners. Pictures follow after the
 * sound, at most one for each turn of the event loop. Voices that leave only null their entry, so
 * that loops by index survive it until advance() clears up.
 */
#include "media/mixer.h"

#include <algorithm>

namespace media {

namespace {

constexpr auto longestPause = 200ms; // of the event loop that is made good

qint16 clamped(int value) { return qint16(std::clamp(value, -32768, 32767)); }

} // namespace

void Mixer::join(Voice& voice)
{
    if (std::find(m_voices.begin(), m_voices.end(), &voice) != m_voices.end())
        return;
    m_voices.push_back(&voice);
    if (m_tick.active())
        return;
    // Time before the first voice isn't owed.
    m_played = m_scheduler.now();
    m_tick = m_scheduler.every(blockTime, [this] { advance(); });
}

void Mixer::leave(Voice& voice) { std::replace(m_voices.begin(), m_voices.end(), &voice, {}); }

void Mixer::advance()
{
    const auto now = m_scheduler.now();
    // After a pause of 1000 ms, 800 are dropped and 200 made good.
    m_played = std::max(m_played, now - longestPause);
    for (; m_played + blockTime <= now; m_played += blockTime)
        playBlock();
    std::erase(m_voices, nullptr);
    if (m_voices.empty())
        m_tick.cancel();
    decodeLater();
}

void Mixer::decodeLater()
{
    m_pictures = m_scheduler.after(0ms, [this] { decodeNext(); });
}

// Pictures of several people may be due at once, and some take long. Whatever else waits comes between them.
void Mixer::decodeNext()
{
    // Begins behind the voice seen last: of three, after 1 come 2, 0 and 1.
    for (size_t tried = 0; tried < m_voices.size(); ++tried) {
        m_lastSeen = (m_lastSeen + 1) % m_voices.size();
        if (m_voices[m_lastSeen] && m_voices[m_lastSeen]->decodePicture()) {
            decodeLater();
            return;
        }
    }
}

void Mixer::playBlock()
{
    std::array<int, 2 * blockSize> sum{};
    const auto latency = m_output.latency();
    for (size_t i = 0; i < m_voices.size(); ++i) {
        Block block;
        // Asked again at the end, because the voice may leave inside its own playBlock().
        if (!m_voices[i] || !m_voices[i]->playBlock(block, latency) || !m_voices[i])
            continue;
        // In 256ths: 0.5 becomes 128, and 10000 * 128 / 256 = 5000.
        const int volume = int(m_voices[i]->volume * 256);
        for (size_t at = 0; at < blockSize; ++at) {
            sum[2 * at] += block[at].left * volume / 256;
            sum[2 * at + 1] += block[at].right * volume / 256;
        }
    }
    Block mixed;
    for (size_t at = 0; at < blockSize; ++at)
        mixed[at] = {clamped(sum[2 * at]), clamped(sum[2 * at + 1])};
    m_output.write(mixed);
    played.raise(BlockPlayed{mixed});
}

} // namespace media

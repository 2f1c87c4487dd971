#pragma once

#include "media/mixer.h"
#include "media/picture.h"
#include "media/playout.h"

namespace media {

// What every player does with what has come, wherever it comes from.
class PlayoutPlayer : public Player, private Mixer::Voice
{
public:
    ~PlayoutPlayer() override { m_mixer.leave(*this); }

    void hold(bool held) override { m_playout.hold(held); }
    void skip(Time length) override { m_playout.skip(length.count()); }
    void setBufferTime(Time time) override { m_playout.setBufferTime(time.count()); }
    void setVolume(double volume) override;
    Time time() const override { return Time(m_playout.time()); }
    Time bufferLength() const override { return Time(m_playout.bufferLength()); }
    Picture& picture() override { return m_picture; }

protected:
    explicit PlayoutPlayer(Mixer& mixer);
    void run() { m_mixer.join(*this); }
    void rest() { m_mixer.leave(*this); }
    void report(Report report) const; // the player may be gone afterwards
    virtual void prepare() {}         // before time goes on

    Playout m_playout;

private:
    bool playBlock(Block& block, std::chrono::milliseconds latency) override;
    bool decodePicture() override;
    void showNew();
    void show(const Frame& frame);
    void scaleNext();
    Worker& worker();
    void deliver(const std::vector<Playout::Event>& events);

    Mixer& m_mixer;
    const std::shared_ptr<Scaler> m_scaler = std::make_shared<Scaler>();
    std::unique_ptr<Worker> m_worker; // for large pictures, one step after the other: each takes much memory
    Frame m_next;                     // to be scaled
    bool m_isScaling = false;
    Picture m_picture;
    Lifetime m_life;
};

// Plays a stream of a media server.
class StreamPlayer final : public PlayoutPlayer
{
public:
    StreamPlayer(Mixer& mixer, std::unique_ptr<rtmp::Stream> stream, std::shared_ptr<LivePace> pace);

    void play(const QString& name, bool live) override;
    void pause(bool paused) override;
    void seek(Time place) override;
    void close() override;
    void setBufferTime(Time time) override;
    void receiveAudio(bool on) override;
    void receiveVideo(bool on) override;
    Statistics statistics() const override;
    Time lastPlace() const override { return m_lastPlace; }

private:
    void take(const rtmp::MediaView& message);
    void takeStatus(const Record& status);

    std::unique_ptr<rtmp::Stream> m_stream;
    int m_awaitedSeeks = 0; // until they are answered, what comes belongs to the place before
    Time m_place{0};        // of the last one
    Time m_lastPlace{0};
    bool m_hasPlayed = false;
    bool m_awaitsStart = false;
    bool m_wantsAudio = true;
    bool m_wantsVideo = true;
};

} // namespace media

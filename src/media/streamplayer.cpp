#include "media/streamplayer.h"

#include "base/numbers.h"
#include "base/schedulerworker.h"
#include "rtmp/media.h"

#include <QMap>
#include <cmath>

extern "C" {
#include <libavutil/frame.h>
}

using namespace Qt::StringLiterals;

namespace media {

namespace {

constexpr double quickPixels = 1920 * 1200; // which the event loop can scale between two blocks of sound
constexpr double mostPixels = 3840 * 2160;  // on the screen, where four bytes each are kept twice
constexpr double reducedPixels = 2560 * 1600;

// Holds for the whole stream, wherever it is played.
bool isForAll(const rtmp::MediaView& message)
{
    if (message.kind == rtmp::MediaMessage::Data)
        return isDescription(message.payload);
    if (message.kind == rtmp::MediaMessage::Audio) {
        const auto sound = SoundPayload::read(message.payload);
        return sound && sound->isSetup;
    }
    const auto picture = VideoPayload::read(message.payload);
    return message.kind == rtmp::MediaMessage::Video && picture && picture->part == VideoPayload::Setup;
}

// A screen with more has letters twice as large.
QSize shownSize(QSize size)
{
    const double pixels = double(size.width()) * size.height();
    return pixels <= mostPixels ? size : (QSizeF(size) * std::sqrt(reducedPixels / pixels)).toSize();
}

} // namespace

PlayoutPlayer::PlayoutPlayer(Mixer& mixer)
    : m_playout([this]() -> Worker& { return worker(); }), m_mixer(mixer)
{}

Worker& PlayoutPlayer::worker()
{
    if (!m_worker)
        m_worker = workerFor(m_mixer.scheduler());
    return *m_worker;
}

void PlayoutPlayer::setVolume(double volume) { Voice::volume = std::clamp(volume, 0., 1.); }

void PlayoutPlayer::report(Report report) const
{
    if (const auto listener = onReport)
        listener(report);
}

bool PlayoutPlayer::playBlock(Block& block, std::chrono::milliseconds latency)
{
    prepare();
    const bool hasSound = m_playout.play(block, latency);
    showNew();
    deliver(m_playout.takeEvents());
    return hasSound;
}

bool PlayoutPlayer::decodePicture()
{
    showNew(); // before the next one takes memory, too
    const bool hasDecoded = m_playout.decodePicture();
    if (hasDecoded)
        showNew();
    return hasDecoded;
}

void PlayoutPlayer::showNew()
{
    if (const Frame frame = m_playout.takePicture())
        show(frame);
}

void PlayoutPlayer::show(const Frame& frame)
{
    m_next = frame;
    scaleNext();
}

// Of those that come while a large one is scaled, the newest counts.
void PlayoutPlayer::scaleNext()
{
    if (m_isScaling || !m_next)
        return;
    const Frame frame = std::exchange(m_next, {});
    const QSize size(frame->width, frame->height);
    const QSize wanted = m_picture.wantedSize();
    const auto image = std::make_shared<QImage>();
    const auto scale = [image, frame, scaler = m_scaler,
                        shown = shownSize(wanted.isEmpty() ? size : wanted)] {
        *image = scaler->toImage(*frame, shown);
    };
    if (double(size.width()) * size.height() <= quickPixels) {
        scale();
        m_picture.show(*image, size);
        return;
    }
    m_isScaling = true;
    worker().run(scale, [=, this, life = m_life.watch()] {
        m_picture.show(*image, size);
        if (life.expired())
            return;
        m_isScaling = false;
        scaleNext();
    });
}

void PlayoutPlayer::deliver(const std::vector<Playout::Event>& events)
{
    const auto life = m_life.watch();
    for (const auto& event : events) {
        if (const auto* const told = std::get_if<Report>(&event))
            report(*told);
        else if (const auto listener = onData) {
            const auto call = rtmp::readData(std::get<QByteArray>(event));
            listener(call->handler, call->arguments);
        }
        if (life.expired())
            return;
    }
}

StreamPlayer::StreamPlayer(Mixer& mixer, std::unique_ptr<rtmp::Stream> stream, std::shared_ptr<LivePace> pace)
    : PlayoutPlayer(mixer), m_stream(std::move(stream))
{
    m_playout.keep(std::move(pace));
    m_stream->onMedia = [this](const rtmp::MediaView& message) { take(message); };
    m_stream->onStatus = [this](const Record& status) { takeStatus(status); };
}

void StreamPlayer::play(const QString& name, bool live)
{
    m_awaitedSeeks = 0;
    m_awaitsStart = std::exchange(m_hasPlayed, true); // until then the one before may still be coming
    m_playout.begin(live ? Playout::Kind::Live : Playout::Kind::Recorded);
    m_stream->play(name, live ? -1 : 0);
    run();
}

void StreamPlayer::pause(bool paused)
{
    m_playout.pause(paused);
    m_stream->pause(paused);
    if (!paused)
        m_playout.expectRepeats();
}

void StreamPlayer::seek(Time place)
{
    m_place = std::max(place, Time(0));
    ++m_awaitedSeeks;
    m_stream->seek(quint32(m_place.count()));
}

void StreamPlayer::close()
{
    rest();
    m_stream->close();
}

void StreamPlayer::setBufferTime(Time time)
{
    PlayoutPlayer::setBufferTime(time);
    m_stream->setBufferLength(quint32(std::max<qint64>(time.count(), 0)));
}

void StreamPlayer::receiveAudio(bool on)
{
    m_stream->receiveAudio(on);
    m_wantsAudio = on;
    if (!on)
        m_playout.dropSound();
}

void StreamPlayer::receiveVideo(bool on)
{
    m_stream->receiveVideo(on);
    if (std::exchange(m_wantsVideo, on) != on)
        m_playout.dropPictures();
}

Player::Statistics StreamPlayer::statistics() const
{
    const auto received = m_stream->statistics();
    return {received.audioBytes,
            received.videoBytes,
            received.dataBytes,
            m_playout.shownPictures(),
            m_playout.droppedPictures(),
            m_playout.activity(),
            Time(m_wantsVideo ? m_playout.pictureDelay() : 0)};
}

void StreamPlayer::take(const rtmp::MediaView& message)
{
    const bool isWanted = message.kind == rtmp::MediaMessage::Audio   ? m_wantsAudio
                          : message.kind == rtmp::MediaMessage::Video ? m_wantsVideo
                                                                      : true;
    const bool counts = m_awaitedSeeks == 0 || isForAll(message); // of which some servers send but one
    if (isWanted && counts && !m_awaitsStart)
        m_playout.add(message);
}

void StreamPlayer::takeStatus(const Record& status)
{
    static const QMap<QString, Report> reports{{u"NetStream.Play.Start"_s, Report::Started},
                                               {u"NetStream.Play.StreamNotFound"_s, Report::NotFound},
                                               {u"NetStream.Play.Failed"_s, Report::Failed},
                                               {u"NetStream.Pause.Notify"_s, Report::Paused},
                                               {u"NetStream.Unpause.Notify"_s, Report::Resumed},
                                               {u"NetStream.Seek.Notify"_s, Report::Sought},
                                               {u"NetStream.Seek.InvalidTime"_s, Report::InvalidTime},
                                               {u"NetStream.Play.Stop"_s, Report::Stopped},
                                               {u"NetStream.Play.UnpublishNotify"_s, Report::Unpublished},
                                               {u"NetStream.Play.InsufficientBW"_s, Report::SlowLine}};
    const auto found = reports.constFind(status.text(u"code"));
    if (found == reports.cend())
        return;
    if (*found == Report::Started)
        m_awaitsStart = false;
    if (*found == Report::Sought || *found == Report::InvalidTime)
        m_awaitedSeeks = std::max(m_awaitedSeeks - 1, 0);
    if (*found == Report::Sought && m_awaitedSeeks == 0)
        m_playout.seek(m_place.count());
    if (*found == Report::InvalidTime) {
        m_lastPlace = Time(clampToInt(status.number(u"details") * 1000));
        m_playout.dropPictures(); // some have been missed
    }
    if (*found == Report::Stopped)
        m_playout.finish();
    report(*found);
}

} // namespace media

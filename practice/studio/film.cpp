#include "practice/studio/film.h"

#include "media/frame.h"
#include "media/standins.h"
#include "media/videodecoder.h"
#include "rtmp/bytes.h"
#include "rtmp/media.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/channel_layout.h>
#include <libavutil/opt.h>
}

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using rtmp::MediaMessage;

constexpr QSize size{640, 360};
constexpr int picturesPerSecond = 15;
constexpr int reordered = 2;                            // pictures that come before an earlier one
constexpr int betweenKeyFrames = 4 * picturesPerSecond; // as far apart as in films of the net

// An FLV file that grows in memory: its pieces are just what a media server sends.
class Reel
{
public:
    Reel()
    {
        avformat_alloc_output_context2(&m_format, nullptr, "flv", nullptr);
        constexpr int room = 64 << 10;
        // Whether the data is constant depends on FFmpeg's version.
        const auto write = [](void* bytes, auto* data, int count) {
            static_cast<QByteArray*>(bytes)->append(reinterpret_cast<const char*>(data), count);
            return count;
        };
        m_format->pb = avio_alloc_context(static_cast<uchar*>(av_malloc(room)), room, 1, &m_bytes, nullptr,
                                          write, nullptr);
        av_opt_set(m_format->priv_data, "flvflags", "no_duration_filesize",
                   0); // nobody can go back to write them
    }
    Reel(const Reel&) = delete;
    ~Reel()
    {
        av_freep(&m_format->pb->buffer);
        avio_context_free(&m_format->pb);
        avformat_free_context(m_format);
    }

    AVFormatContext& format() { return *m_format; }
    std::vector<MediaMessage> messages() const
    {
        rtmp::ByteReader in(m_bytes);
        in.take(13);
        std::vector<MediaMessage> messages;
        while (in.left() > 0) {
            MediaMessage message{MediaMessage::Kind(in.u8())};
            const quint32 length = in.u24();
            message.timestamp = in.u24() | quint32(in.u8()) << 24;
            in.take(3);
            message.payload = in.take(length).toByteArray();
            in.u32();
            if (message.kind != MediaMessage::Data && !message.payload.isEmpty())
                messages.push_back(std::move(message));
        }
        return messages;
    }

private:
    AVFormatContext* m_format = nullptr;
    QByteArray m_bytes;
};

// One of its tracks.
class Track
{
public:
    Track(Reel& reel, AVCodecID codec) : m_reel(reel), m_encoder(avcodec_find_encoder(codec))
    {
        m_context.reset(avcodec_alloc_context3(m_encoder));
        m_context->thread_count = 1;
        m_context->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    }
    AVCodecContext* operator->() const { return m_context.get(); }

    void open()
    {
        avcodec_open2(m_context.get(), m_encoder, nullptr);
        m_stream = avformat_new_stream(&m_reel.format(), nullptr);
        avcodec_parameters_from_context(m_stream->codecpar, m_context.get());
        m_stream->time_base = m_context->time_base;
    }
    void put(const AVFrame* frame) // none at the end
    {
        avcodec_send_frame(m_context.get(), frame);
        AVPacket* packet = av_packet_alloc();
        while (avcodec_receive_packet(m_context.get(), packet) == 0) {
            packet->stream_index = m_stream->index;
            av_packet_rescale_ts(packet, m_context->time_base, m_stream->time_base);
            av_interleaved_write_frame(&m_reel.format(), packet);
        }
        av_packet_free(&packet);
    }

private:
    Reel& m_reel;
    const AVCodec* m_encoder;
    media::CodecContext m_context;
    AVStream* m_stream = nullptr;
};

class PictureTrack
{
public:
    PictureTrack(Reel& reel, const Film& film)
        : m_track(reel, film.pictures == Film::H264 ? AV_CODEC_ID_H264 : AV_CODEC_ID_FLV1), m_look(film.look)
    {
        m_track->width = size.width();
        m_track->height = size.height();
        m_track->pix_fmt = AV_PIX_FMT_YUV420P;
        m_track->time_base = {1, picturesPerSecond};
        m_track->gop_size = betweenKeyFrames;
        if (film.pictures == Film::H264) {
            av_opt_set(m_track->priv_data, "preset", "ultrafast", 0);
            m_track->max_b_frames = reordered;
        } else {
            m_track->bit_rate = 600'000;
        }
        m_track.open();
    }
    void film(int number)
    {
        const QImage image = media::StandIns::paint(
            size, std::chrono::milliseconds(number * 1000 / picturesPerSecond), m_look);
        const media::Frame painted = media::makeFrame();
        painted->width = size.width();
        painted->height = size.height();
        painted->format = AV_PIX_FMT_RGB32;
        painted->data[0] = const_cast<uchar*>(image.constBits());
        painted->linesize[0] = int(image.bytesPerLine());
        const media::Frame frame = media::makePicture(size, AV_PIX_FMT_YUV420P);
        m_scaler.scale(*painted, *frame);
        frame->pts = number;
        m_track.put(frame.get());
    }
    void end() { m_track.put(nullptr); }

private:
    Track m_track;
    media::Scaler m_scaler;
    int m_look;
};

class SoundTrack
{
public:
    SoundTrack(Reel& reel, Film::Sound sound)
        : m_track(reel, sound == Film::Speex ? AV_CODEC_ID_SPEEX
                        : sound == Film::Mp3 ? AV_CODEC_ID_MP3
                                             : AV_CODEC_ID_AAC)
    {
        m_track->sample_rate = sound == Film::Speex ? 16'000 : 22'050;
        m_track->sample_fmt = sound == Film::Speex ? AV_SAMPLE_FMT_S16
                              : sound == Film::Mp3 ? AV_SAMPLE_FMT_S16P
                                                   : AV_SAMPLE_FMT_FLTP;
        av_channel_layout_default(&m_track->ch_layout, 1);
        m_track->time_base = {1, m_track->sample_rate};
        m_track->bit_rate = 48'000;
        m_track.open();
        m_spoken = m_track->initial_padding; // by which the encoder's sound comes late
    }
    void speakUntil(std::chrono::seconds time)
    {
        const int count = m_track->frame_size;
        while (m_spoken + count <= time.count() * m_track->sample_rate) {
            const media::Frame frame = media::makeFrame();
            frame->nb_samples = count;
            frame->format = m_track->sample_fmt;
            frame->sample_rate = m_track->sample_rate;
            av_channel_layout_copy(&frame->ch_layout, &m_track->ch_layout);
            av_frame_get_buffer(frame.get(), 0);
            frame->pts = m_spoken;
            for (int i = 0; i < count; ++i) {
                const qint16 sample = media::StandIns::speak(double(m_spoken + i) / m_track->sample_rate);
                if (m_track->sample_fmt == AV_SAMPLE_FMT_FLTP)
                    reinterpret_cast<float*>(frame->data[0])[i] = sample / 32768.f;
                else
                    reinterpret_cast<qint16*>(frame->data[0])[i] = sample;
            }
            m_spoken += count;
            m_track.put(frame.get());
        }
    }
    void end() { m_track.put(nullptr); }

private:
    Track m_track;
    qint64 m_spoken = 0; // samples
};

} // namespace

Recording Film::make(std::chrono::seconds length) const
{
    av_log_set_level(AV_LOG_QUIET); // or each film fills the log with what it took
    Reel reel;
    std::optional<PictureTrack> picture;
    if (pictures != None)
        picture.emplace(reel, *this);
    SoundTrack voice(reel, sound);
    const int written = avformat_write_header(&reel.format(), nullptr);
    Q_ASSERT(written >= 0);
    int number = pictures == H264 ? reordered : 0; // so that no time stamp is negative
    for (auto time = 0s; time < length; ++time) {
        for (; picture && number < (time.count() + 1) * picturesPerSecond; ++number)
            picture->film(number);
        voice.speakUntil(time + 1s);
    }
    if (picture)
        picture->end();
    voice.end();
    av_write_trailer(&reel.format());
    avio_flush(reel.format().pb);

    Record description{{u"duration"_s, double(length.count())}};
    if (picture) {
        description.set(u"width", size.width());
        description.set(u"height", size.height());
    }
    Recording recording{reel.messages(), length};
    recording.messages.insert(recording.messages.begin(),
                              {MediaMessage::Data, 0, rtmp::writeData({u"onMetaData"_s, {description}})});
    return recording;
}

QByteArray writeFile(const Recording& recording)
{
    QByteArray bytes("FLV\1\5\0\0\0\x09\0\0\0\0", 13);
    const auto number = [&](quint32 value, int length) {
        while (length-- > 0)
            bytes.append(char(value >> 8 * length & 0xff));
    };
    for (const auto& message : recording.messages) {
        const auto size = quint32(message.payload.size());
        number(message.kind, 1);
        number(size, 3);
        number(message.timestamp & 0xffffff, 3);
        number(message.timestamp >> 24, 1);
        number(0, 3);
        bytes += message.payload;
        number(size + 11, 4);
    }
    return bytes;
}

} // namespace practice

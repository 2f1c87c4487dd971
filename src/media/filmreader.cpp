#include "media/filmreader.h"

#include "media/payload.h"
#include "rtmp/bytes.h"
#include "rtmp/media.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <optional>

extern "C" {
#include <libavformat/avformat.h>
}

using namespace Qt::StringLiterals;

namespace media {

namespace {

using rtmp::MediaMessage;

// An FLV file's messages are those of a stream.
class FlvReader final : public FilmReader
{
public:
    Result next(QByteArrayView bytes, bool isComplete, MediaMessage& message) override
    {
        qsizetype end = 0;
        const auto tag = read(bytes, m_at, end);
        if (!tag)
            return isComplete ? Result::End : Result::NotYet;
        m_at = end;
        message = tag->copy();
        return Result::Message;
    }
    bool seek(QByteArrayView bytes, bool isComplete, qint64 place) override
    {
        qsizetype key = headerSize, end = 0;
        bool isThere = isComplete;
        for (qsizetype at = headerSize; const auto tag = read(bytes, at, end); at = end) {
            if (tag->timestamp > place) {
                isThere = true;
                break;
            }
            const auto picture =
                tag->kind == MediaMessage::Video ? VideoPayload::read(tag->payload) : std::nullopt;
            if (picture && picture->isKey && picture->part == VideoPayload::Picture)
                key = at;
        }
        if (isThere)
            m_at = key;
        return isThere;
    }

private:
    static constexpr qsizetype headerSize = 13;
    static std::optional<rtmp::MediaView> read(QByteArrayView bytes, qsizetype at, qsizetype& end)
    {
        if (at > bytes.size())
            return std::nullopt;
        rtmp::ByteReader in(bytes.sliced(at));
        rtmp::MediaView tag{MediaMessage::Kind(in.u8() & 0x1f)};
        const quint32 size = in.u24();
        tag.timestamp = in.u24();
        tag.timestamp |= quint32(in.u8()) << 24;
        in.u24();
        tag.payload = in.take(size);
        in.u32(); // the size again
        end = bytes.size() - in.left();
        return in.failed() ? std::nullopt : std::optional(tag);
    }

    qsizetype m_at = headerSize;
};

// MP4 and MP3. The library takes missing bytes for the end of the file, so it begins anew when more have
// come.
class LibraryReader final : public FilmReader
{
public:
    ~LibraryReader() override { close(); }

    Result next(QByteArrayView bytes, bool isComplete, MediaMessage& message) override
    {
        m_bytes = bytes;
        if (!m_context && !isComplete && bytes.size() < m_enough)
            return Result::NotYet;
        if (!m_context && !open())
            return isComplete ? Result::Broken : wait();
        if (!m_first.empty()) {
            message = std::move(m_first.front());
            m_first.pop_front();
            return Result::Message;
        }
        return readPacket(isComplete, message);
    }
    bool seek(QByteArrayView bytes, bool isComplete, qint64 place) override
    {
        m_bytes = bytes;
        if (!isComplete && place > m_reached)
            return false;
        close();
        m_last = place;
        m_isGoingOn = true;
        return true;
    }

private:
    static constexpr int blockSize = 1 << 15;
    static constexpr int mostStreams = 16;

    Result wait()
    {
        close();
        m_enough = m_bytes.size() + m_bytes.size() / 4 + (qsizetype(1) << 17);
        return Result::NotYet;
    }
    void close()
    {
        avformat_close_input(&m_context);
        if (m_io)
            av_freep(&m_io->buffer);
        avio_context_free(&m_io);
        m_first.clear();
    }
    bool open()
    {
        close();
        m_at = 0;
        m_ranDry = false;
        m_io = avio_alloc_context(static_cast<uchar*>(av_malloc(blockSize)), blockSize, 0, this, &read,
                                  nullptr, &move);
        m_context = avformat_alloc_context();
        m_context->pb = m_io;
        m_context->max_streams = mostStreams;
        // The file may not name other files to be read.
        m_context->protocol_whitelist = av_strdup("none");
        m_context->format_whitelist = av_strdup("mov,mp4,m4a,3gp,3g2,mj2,mp3");
        if (avformat_open_input(&m_context, nullptr, nullptr, nullptr) < 0 ||
            avformat_find_stream_info(m_context, nullptr) < 0) {
            close();
            return false;
        }
        m_video = av_find_best_stream(m_context, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
        m_audio = av_find_best_stream(m_context, AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0);
        if (m_video >= 0 && codec(m_video).codec_id != AV_CODEC_ID_H264)
            m_video = -1;
        if (m_audio >= 0 && codec(m_audio).codec_id != AV_CODEC_ID_AAC &&
            codec(m_audio).codec_id != AV_CODEC_ID_MP3)
            m_audio = -1;
        if (m_video < 0 && m_audio < 0)
            return false;
        describe();
        if (m_isGoingOn)
            av_seek_frame(m_context, -1, m_last * 1000, AVSEEK_FLAG_BACKWARD);
        m_isGoingOn = true;
        return true;
    }
    const AVCodecParameters& codec(int stream) const { return *m_context->streams[stream]->codecpar; }

    void describe()
    {
        Record record{{u"duration"_s, double(std::max<qint64>(m_context->duration, 0)) / AV_TIME_BASE},
                      {u"hasVideo"_s, m_video >= 0}};
        if (m_video >= 0) {
            record.set(u"width", codec(m_video).width);
            record.set(u"height", codec(m_video).height);
            addSetup(MediaMessage::Video, QByteArray("\x17\0\0\0\0", 5), codec(m_video));
        }
        if (m_audio >= 0 && codec(m_audio).codec_id == AV_CODEC_ID_AAC)
            addSetup(MediaMessage::Audio, QByteArray("\xaf\0", 2), codec(m_audio));
        if (!m_isGoingOn)
            m_first.push_front({MediaMessage::Data, 0, rtmp::writeData({u"onMetaData"_s, {record}})});
    }
    void addSetup(MediaMessage::Kind kind, const QByteArray& head, const AVCodecParameters& codec)
    {
        if (codec.extradata_size > 0)
            m_first.push_back(
                {kind, 0,
                 head + QByteArray(reinterpret_cast<const char*>(codec.extradata), codec.extradata_size)});
    }

    Result readPacket(bool isComplete, MediaMessage& message)
    {
        AVPacket* packet = av_packet_alloc();
        int result = 0;
        do {
            av_packet_unref(packet);
            result = av_read_frame(m_context, packet);
        } while (result == 0 && packet->stream_index != m_video && packet->stream_index != m_audio);
        const bool isCut = m_ranDry && !isComplete;
        if (result == 0 && !isCut)
            pack(*packet, message);
        av_packet_free(&packet);
        if (isCut)
            return wait();
        return result == 0 ? Result::Message : Result::End;
    }
    void pack(const AVPacket& packet, MediaMessage& message)
    {
        const AVRational base = m_context->streams[packet.stream_index]->time_base;
        const auto ms = [&](qint64 time) { return av_rescale_q(time, base, {1, 1000}); };
        const qint64 pts = packet.pts == AV_NOPTS_VALUE ? packet.dts : packet.pts;
        const qint64 dts = packet.dts == AV_NOPTS_VALUE ? pts : packet.dts;
        const qint64 time = std::max<qint64>(ms(dts), 0);
        m_last = time;
        m_reached = std::max(m_reached, time);
        message.timestamp = quint32(time);
        if (packet.stream_index == m_video) {
            const auto delay = quint32(ms(pts) - time);
            message.kind = MediaMessage::Video;
            message.payload = QByteArray(packet.flags & AV_PKT_FLAG_KEY ? "\x17\1" : "\x27\1", 2);
            rtmp::ByteWriter(message.payload).u24(delay & 0xffffff);
        } else {
            message.kind = MediaMessage::Audio;
            message.payload =
                codec(m_audio).codec_id == AV_CODEC_ID_AAC ? QByteArray("\xaf\1", 2) : QByteArray("\x2f", 1);
        }
        message.payload.append(reinterpret_cast<const char*>(packet.data), packet.size);
    }

    static int read(void* self, uint8_t* out, int size)
    {
        auto& reader = *static_cast<LibraryReader*>(self);
        const auto count = std::min<qint64>(size, reader.m_bytes.size() - reader.m_at);
        if (count <= 0) {
            reader.m_ranDry = true;
            return AVERROR_EOF;
        }
        std::memcpy(out, reader.m_bytes.data() + reader.m_at, size_t(count));
        reader.m_at += count;
        return int(count);
    }
    static int64_t move(void* self, int64_t place, int how)
    {
        auto& reader = *static_cast<LibraryReader*>(self);
        if (how & AVSEEK_SIZE)
            return reader.m_bytes.size();
        const qint64 from = how == SEEK_CUR ? reader.m_at : how == SEEK_END ? reader.m_bytes.size() : 0;
        reader.m_at = std::max<qint64>(from + place, 0);
        return reader.m_at;
    }

    QByteArrayView m_bytes; // during next() and seek() only
    qint64 m_at = 0;
    bool m_ranDry = false;
    qsizetype m_enough = 1 << 16;
    AVFormatContext* m_context = nullptr;
    AVIOContext* m_io = nullptr;
    int m_video = -1, m_audio = -1;
    std::deque<MediaMessage> m_first; // before the packets
    bool m_isGoingOn = false;
    qint64 m_last = 0;    // where to go on
    qint64 m_reached = 0; // how far the file can be read
};

} // namespace

std::unique_ptr<FilmReader> FilmReader::make(QByteArrayView bytes)
{
    if (bytes.size() < 13)
        return nullptr;
    return bytes.startsWith("FLV") ? std::unique_ptr<FilmReader>(new FlvReader)
                                   : std::make_unique<LibraryReader>();
}

} // namespace media

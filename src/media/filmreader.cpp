#include "media/filmreader.h"

#include "media/payload.h"
#include "rtmp/bytes.h"
#include "rtmp/media.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <ctime>
#include <limits>
#include <optional>

extern "C" {
#include <libavformat/avformat.h>
#include <libavutil/mem.h>
}

using namespace Qt::StringLiterals;

namespace media {

namespace {

using rtmp::MediaMessage;

// An FLV file's messages are those of a stream.
class FlvReader final : public FilmReader
{
public:
    explicit FlvReader(const LoadedFilm& film) : FilmReader(film) { lookAtTags(); }

    void look(const LoadedFilm& film) override
    {
        FilmReader::look(film);
        lookAtTags();
    }
    bool seek(qint64 place) override
    {
        if (!m_film.isComplete() && place >= m_reached)
            return false;
        const auto next = std::upper_bound(m_starts.begin(), m_starts.end(), place,
                                           [](qint64 time, const Start& start) { return time < start.time; });
        m_at = next == m_starts.begin() ? headerSize : std::prev(next)->at;
        m_nextSetup = 0; // whoever jumps may not have read them
        return true;
    }

private:
    static constexpr qint64 headerSize = 13, tagHeadSize = 11;
    static constexpr qint64 longestHead = 8;
    static constexpr qint64 betweenStarts = 500;
    static constexpr size_t mostStarts = 100'000;
    struct Tag
    {
        MediaMessage::Kind kind;
        quint32 time;
        qint64 at, size, end;
    };
    struct Start
    {
        qint64 time, at;
    };

    Result next(MediaMessage& message) override
    {
        const bool isSetup = m_nextSetup < m_setups.size();
        const auto tag = isSetup ? m_setups[m_nextSetup++] : readTag(m_at);
        if (!tag)
            return m_film.isComplete() ? Result::End : Result::NotYet;
        message = {tag->kind, tag->time, m_film.read(tag->at, tag->size)};
        if (!isSetup)
            m_at = tag->end;
        return Result::Message;
    }
    // The places where somebody can begin are written down as they come: an hour has too many messages to go
    // through them at a jump.
    void lookAtTags()
    {
        while (const auto tag = readTag(m_seen)) {
            m_seen = tag->end;
            m_reached = std::max<qint64>(m_reached, tag->time);
            const QByteArray start = m_film.read(tag->at, std::min<qint64>(tag->size, longestHead));
            if (tag->kind == MediaMessage::Video)
                lookAtPicture(*tag, VideoPayload::read(start));
            else if (tag->kind == MediaMessage::Audio)
                lookAtSound(*tag, SoundPayload::read(start));
        }
    }
    std::optional<Tag> readTag(qint64 at) const
    {
        std::array<char, tagHeadSize> head;
        if (m_film.read(at, head.data(), tagHeadSize) < tagHeadSize)
            return std::nullopt;
        rtmp::ByteReader in({head.data(), tagHeadSize});
        Tag tag{MediaMessage::Kind(in.u8() & 0x1f), 0, at + tagHeadSize, in.u24(), 0};
        tag.time = in.u24();
        tag.time |= quint32(in.u8()) << 24;
        tag.end = tag.at + tag.size + qint64(sizeof(quint32)); // the size again
        return tag.end <= m_film.size() ? std::optional(tag) : std::nullopt;
    }
    void lookAtPicture(const Tag& tag, const std::optional<VideoPayload>& picture)
    {
        if (!picture)
            return;
        m_hasPictures = true;
        if (picture->part == VideoPayload::Setup)
            addSetup(tag);
        else if (picture->isKey)
            addStart(tag);
    }
    void lookAtSound(const Tag& tag, const std::optional<SoundPayload>& sound)
    {
        if (sound && sound->isSetup)
            addSetup(tag);
        else if (!m_hasPictures)
            addStart(tag);
    }
    void addSetup(const Tag& tag)
    {
        if (std::none_of(m_setups.begin(), m_setups.end(),
                         [&](const auto& other) { return other->kind == tag.kind; }))
            m_setups.push_back(tag);
    }
    void addStart(const Tag& tag)
    {
        if (m_starts.size() < mostStarts &&
            (m_starts.empty() || tag.time >= m_starts.back().time + betweenStarts))
            m_starts.push_back({tag.time, tag.at - tagHeadSize});
    }

    qint64 m_at = headerSize;
    qint64 m_seen = headerSize; // looked at until here
    std::vector<Start> m_starts;
    std::vector<std::optional<Tag>> m_setups; // the first ones of pictures and sound
    size_t m_nextSetup = 2;                   // none, until somebody jumps
    bool m_hasPictures = false;
};

// A film of a few bytes can claim to need gigabytes. The limit counts for the whole program, whose largest
// pictures take two thirds of it, as the index of a film of some hours does.
void limitMemory() { av_max_alloc(24 << 20); }

qint64 processorTime() // of this thread, in ms
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return qint64(time.tv_sec) * 1000 + time.tv_nsec / 1'000'000;
}

// MP4 and MP3. The library takes missing bytes for the end of the file, so it is asked only for what has
// come.
class LibraryReader final : public FilmReader
{
public:
    explicit LibraryReader(const LoadedFilm& film) : FilmReader(film) {}
    ~LibraryReader() override { close(); }

    bool seek(qint64 place) override
    {
        const bool isThere = m_film.isComplete() || place <= m_reached || (m_context && hasCome(place));
        if (!isThere)
            return false;
        m_last = place;
        m_repeats = m_sent = {none, none};
        if (m_context) {
            addSetups(); // whoever jumps may not have read them
            jump();
        }
        return true;
    }

private:
    static constexpr int blockSize = 1 << 12;
    static constexpr qsizetype reserve = 1 << 16;
    static constexpr int mostStreams = 16;
    static constexpr qint64 longestThought = 3000; // ms, and one more for each block: an index can be long

    static constexpr qint64 none = std::numeric_limits<qint64>::min();

    Result next(MediaMessage& message) override
    {
        if (!m_context && !m_film.isComplete() && m_film.size() < m_enough)
            return Result::NotYet;
        if (!m_context && !open())
            return m_film.isComplete() || m_isTooMuch ? Result::Broken : wait();
        if (!m_first.empty()) {
            message = std::move(m_first.front());
            m_first.pop_front();
            return Result::Message;
        }
        return m_film.isComplete() || hasNext() ? readPacket(message) : Result::NotYet;
    }
    Result wait()
    {
        close();
        m_repeats = m_sent;
        m_enough = m_film.size() + m_film.size() / 4 + (qint64(1) << 17);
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
        limitMemory();
        m_at = 0;
        m_io = avio_alloc_context(static_cast<uchar*>(av_malloc(blockSize)), blockSize, 0, this, &read,
                                  nullptr, &move);
        m_context = avformat_alloc_context();
        m_context->pb = m_io;
        m_context->max_streams = mostStreams;
        // The file may not name other files to be read, nor what decodes it while it is looked at.
        m_context->protocol_whitelist = av_strdup("none");
        m_context->format_whitelist = av_strdup("mov,mp4,m4a,3gp,3g2,mj2,mp3");
        m_context->codec_whitelist = av_strdup("mp3float,mp3");
        AVDictionary* options = nullptr;
        av_dict_set(&options, "advanced_editlist", "0", 0); // a list of many edits makes an index of any size
        m_mostThought = processorTime() + longestThought;
        const int result = avformat_open_input(&m_context, nullptr, nullptr, &options);
        av_dict_free(&options);
        if (result < 0) {
            close();
            return false;
        }
        m_isSound = std::strcmp(m_context->iformat->name, "mp3") == 0;
        if (m_isSound) // it doesn't say how long it is; an MP4 says everything in its head
            avformat_find_stream_info(m_context, nullptr);
        return choose();
    }
    bool choose()
    {
        m_video = av_find_best_stream(m_context, AVMEDIA_TYPE_VIDEO, -1, -1, nullptr, 0);
        m_audio = av_find_best_stream(m_context, AVMEDIA_TYPE_AUDIO, -1, -1, nullptr, 0);
        if (m_video >= 0 && codec(m_video).codec_id != AV_CODEC_ID_H264)
            m_video = -1;
        if (m_audio >= 0 && codec(m_audio).codec_id != AV_CODEC_ID_AAC &&
            codec(m_audio).codec_id != AV_CODEC_ID_MP3)
            m_audio = -1;
        if (m_video < 0 && m_audio < 0)
            return false;
        for (int i = 0; i < int(m_context->nb_streams); ++i)
            m_context->streams[i]->discard = i == m_video || i == m_audio ? AVDISCARD_DEFAULT : AVDISCARD_ALL;
        if (!std::exchange(m_isDescribed, true))
            describe();
        addSetups();
        if (m_last > 0)
            jump();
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
        }
        m_first.push_back({MediaMessage::Data, 0, rtmp::writeData({u"onMetaData"_s, {record}})});
    }
    void addSetups()
    {
        if (m_video >= 0)
            addSetup(MediaMessage::Video, QByteArray("\x17\0\0\0\0", 5), codec(m_video));
        if (m_audio >= 0 && codec(m_audio).codec_id == AV_CODEC_ID_AAC)
            addSetup(MediaMessage::Audio, QByteArray("\xaf\0", 2), codec(m_audio));
    }
    void addSetup(MediaMessage::Kind kind, const QByteArray& head, const AVCodecParameters& codec)
    {
        if (codec.extradata_size > 0)
            m_first.push_back(
                {kind, 0,
                 head + QByteArray(reinterpret_cast<const char*>(codec.extradata), codec.extradata_size)});
    }
    void jump()
    {
        m_mostThought = processorTime() + longestThought;
        av_seek_frame(m_context, -1, m_last * 1000, AVSEEK_FLAG_BACKWARD);
    }

    bool hasNext() const
    {
        return m_isSound ? avio_tell(m_io) + reserve <= m_film.size() : hasCome(m_last + 1);
    }
    bool hasCome(qint64 time) const
    {
        if (m_isSound)
            return m_context->duration > 0 && double(time) * 1000 * double(m_film.total()) <=
                                                  double(m_context->duration) * double(m_film.size());
        return hasCome(m_video, time) && hasCome(m_audio, time);
    }
    bool hasCome(int number, qint64 time) const
    {
        if (number < 0)
            return true;
        AVStream* const stream = m_context->streams[number];
        const int next = av_index_search_timestamp(stream, av_rescale_q(time, {1, 1000}, stream->time_base),
                                                   AVSEEK_FLAG_ANY);
        const int last = avformat_index_get_entries_count(stream) - 1;
        const AVIndexEntry* const entry = avformat_index_get_entry(stream, next < 0 ? last : next);
        return !entry || entry->pos + entry->size <= m_film.size();
    }

    Result readPacket(MediaMessage& message)
    {
        AVPacket* packet = av_packet_alloc();
        int result = 0;
        do {
            av_packet_unref(packet);
            m_ranDry = false;
            m_mostThought = processorTime() + longestThought;
            result = av_read_frame(m_context, packet);
        } while (result == 0 && !m_ranDry && !isNew(*packet));
        const bool isCut = m_ranDry && !m_film.isComplete();
        if (result == 0 && !isCut)
            pack(*packet, message);
        av_packet_free(&packet);
        if (m_isTooMuch)
            return Result::Broken;
        if (isCut)
            return wait();
        return result == 0 ? Result::Message : Result::End;
    }
    // Where it goes on after a wait some come again.
    bool isNew(const AVPacket& packet) const
    {
        return packet.stream_index == m_video   ? begin(packet) > m_repeats[0]
               : packet.stream_index == m_audio ? begin(packet) > m_repeats[1]
                                                : false;
    }
    static qint64 begin(const AVPacket& packet)
    {
        return packet.dts == AV_NOPTS_VALUE ? packet.pts : packet.dts;
    }
    void pack(const AVPacket& packet, MediaMessage& message)
    {
        const AVRational base = m_context->streams[packet.stream_index]->time_base;
        const auto ms = [&](qint64 time) { return av_rescale_q(time, base, {1, 1000}); };
        const qint64 time = std::max<qint64>(ms(begin(packet)), 0);
        const bool isPicture = packet.stream_index == m_video;
        m_sent[isPicture ? 0 : 1] = begin(packet);
        m_last = time;
        m_reached = std::max(m_reached, time);
        message.timestamp = quint32(time);
        if (isPicture) {
            const auto delay = packet.pts == AV_NOPTS_VALUE ? 0 : quint32(ms(packet.pts) - time);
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
        // There are films over whose index the library would think for hours.
        reader.m_isTooMuch |= processorTime() > reader.m_mostThought++;
        const qint64 count =
            reader.m_isTooMuch ? 0 : reader.m_film.read(reader.m_at, reinterpret_cast<char*>(out), size);
        if (count == 0) {
            reader.m_ranDry = true;
            return AVERROR_EOF;
        }
        reader.m_at += count;
        return int(count);
    }
    static int64_t move(void* self, int64_t place, int how)
    {
        auto& reader = *static_cast<LibraryReader*>(self);
        if (how & AVSEEK_SIZE)
            return reader.m_film.total();
        const qint64 from = how == SEEK_CUR ? reader.m_at : how == SEEK_END ? reader.m_film.total() : 0;
        reader.m_at = std::max<qint64>(from + place, 0);
        return reader.m_at;
    }

    qint64 m_at = 0;
    bool m_ranDry = false;
    qint64 m_mostThought = 0; // processor time at which the library has to come to an end
    bool m_isTooMuch = false;
    qint64 m_enough = 1 << 16;
    AVFormatContext* m_context = nullptr;
    AVIOContext* m_io = nullptr;
    bool m_isSound = false;
    int m_video = -1, m_audio = -1;
    std::deque<MediaMessage> m_first; // before the packets
    bool m_isDescribed = false;
    qint64 m_last = 0; // where to go on
    // Of pictures and sounds: the last that was read, and until where they have been read before.
    std::array<qint64, 2> m_sent{none, none}, m_repeats{none, none};
};

} // namespace

FilmReader::Part FilmReader::read()
{
    constexpr size_t mostMessages = 1000;
    constexpr qsizetype mostBytes = 1 << 20;
    constexpr qint64 longest = 50; // ms
    const qint64 begin = processorTime();
    Part part;
    for (qsizetype size = 0;
         part.messages.size() < mostMessages && size < mostBytes && processorTime() - begin < longest;) {
        MediaMessage message;
        part.result = next(message);
        if (part.result != Result::Message)
            break;
        size += message.payload.size();
        part.messages.push_back(std::move(message));
    }
    return part;
}

std::unique_ptr<FilmReader> FilmReader::make(const LoadedFilm& film)
{
    const QByteArray first = film.read(0, 13);
    if (first.isEmpty() && !film.isComplete())
        return nullptr;
    return first.startsWith("FLV") ? std::unique_ptr<FilmReader>(new FlvReader(film))
                                   : std::make_unique<LibraryReader>(film);
}

} // namespace media

#include "media/payload.h"

#include "rtmp/bytes.h"

namespace media {

namespace {

AVCodecID videoCodec(int id)
{
    switch (id) {
    case 2:
        return AV_CODEC_ID_FLV1;
    case 3:
        return AV_CODEC_ID_FLASHSV;
    case 4:
        return AV_CODEC_ID_VP6F;
    case 5:
        return AV_CODEC_ID_VP6A;
    case 6:
        return AV_CODEC_ID_FLASHSV2;
    case 7:
        return AV_CODEC_ID_H264;
    default:
        return AV_CODEC_ID_NONE;
    }
}

int signed24(quint32 value) { return qint32(value << 8) >> 8; }

constexpr int ownRates[] = {5512, 11025, 22050, 44100};

} // namespace

std::optional<VideoPayload> VideoPayload::read(QByteArrayView message)
{
    rtmp::ByteReader in(message);
    const int first = in.u8();
    VideoPayload payload{videoCodec(first & 0x0f)};
    payload.isKey = first >> 4 == 1;
    if (payload.codec == AV_CODEC_ID_H264) {
        const int part = in.u8();
        payload.delay = signed24(in.u24());
        if (part > End)
            return std::nullopt;
        payload.part = part == 0 ? Setup : part == 1 ? Picture : End;
    }
    payload.data = in.take(in.left());
    const bool isEmpty = payload.data.isEmpty() && payload.part != End;
    if (in.failed() || isEmpty || payload.codec == AV_CODEC_ID_NONE)
        return std::nullopt;
    return payload;
}

std::optional<SoundPayload> SoundPayload::read(QByteArrayView message)
{
    rtmp::ByteReader in(message);
    const int first = in.u8();
    const bool isWide = first & 2; // 16 bits a sample
    SoundPayload payload{.rate = ownRates[first >> 2 & 3], .channels = 1 + (first & 1)};
    switch (first >> 4) {
    case 0:
    case 3:
        payload.codec = isWide ? AV_CODEC_ID_PCM_S16LE : AV_CODEC_ID_PCM_U8;
        break;
    case 1:
        payload.codec = AV_CODEC_ID_ADPCM_SWF;
        break;
    case 2:
    case 14:
        payload.codec = AV_CODEC_ID_MP3;
        break;
    case 4:
    case 5:
        payload.rate = first >> 4 == 4 ? 16000 : 8000;
        payload.channels = 1;
        [[fallthrough]];
    case 6:
        payload.codec = AV_CODEC_ID_NELLYMOSER;
        break;
    case 7:
    case 8:
        payload.codec = first >> 4 == 7 ? AV_CODEC_ID_PCM_ALAW : AV_CODEC_ID_PCM_MULAW;
        payload.rate = 8000;
        break;
    case 10:
        payload.codec = AV_CODEC_ID_AAC;
        payload.isSetup = in.u8() == 0;
        break;
    case 11: // whatever the other bits say
        payload.codec = AV_CODEC_ID_SPEEX;
        payload.rate = 16000;
        payload.channels = 1;
        break;
    default:
        return std::nullopt;
    }
    payload.data = in.take(in.left());
    if (in.failed() || payload.data.isEmpty())
        return std::nullopt;
    return payload;
}

bool isDescription(QByteArrayView message)
{
    return message.startsWith(QByteArrayView("\2\0\12onMetaData", 13));
}

} // namespace media

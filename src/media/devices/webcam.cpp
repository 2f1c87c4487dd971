#include "media/devices/webcam.h"

#include <QVideoFrame>

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/pixfmt.h>
}

namespace media {

namespace {

AVPixelFormat layoutOf(QVideoFrameFormat::PixelFormat format)
{
    switch (format) {
    case QVideoFrameFormat::Format_YUYV:
        return AV_PIX_FMT_YUYV422;
    case QVideoFrameFormat::Format_UYVY:
        return AV_PIX_FMT_UYVY422;
    case QVideoFrameFormat::Format_YUV420P:
        return AV_PIX_FMT_YUV420P;
    case QVideoFrameFormat::Format_YUV422P:
        return AV_PIX_FMT_YUV422P;
    case QVideoFrameFormat::Format_NV12:
        return AV_PIX_FMT_NV12;
    case QVideoFrameFormat::Format_NV21:
        return AV_PIX_FMT_NV21;
    case QVideoFrameFormat::Format_BGRA8888:
    case QVideoFrameFormat::Format_BGRX8888:
        return AV_PIX_FMT_BGRA;
    case QVideoFrameFormat::Format_RGBA8888:
    case QVideoFrameFormat::Format_RGBX8888:
        return AV_PIX_FMT_RGBA;
    case QVideoFrameFormat::Format_ARGB8888:
    case QVideoFrameFormat::Format_XRGB8888:
        return AV_PIX_FMT_ARGB;
    default:
        return AV_PIX_FMT_NONE;
    }
}

// The smallest that is large and quick enough; packed pictures only where there are no others.
QCameraFormat choose(const QCameraDevice& device, const CameraMode& mode)
{
    const auto cost = [&](const QCameraFormat& format) {
        const QSize size = format.resolution();
        const bool isEnough = size.width() >= mode.size.width() && size.height() >= mode.size.height() &&
                              format.maxFrameRate() >= float(mode.framesPerSecond);
        const qint64 pixels = qint64(size.width()) * size.height();
        return (isEnough ? pixels : (qint64(1) << 40) - pixels) +
               (layoutOf(format.pixelFormat()) == AV_PIX_FMT_NONE ? qint64(1) << 20 : 0);
    };
    const auto formats = device.videoFormats();
    const auto best =
        std::min_element(formats.begin(), formats.end(), [&](auto& a, auto& b) { return cost(a) < cost(b); });
    return best == formats.end() ? QCameraFormat() : *best;
}

} // namespace

Webcam::Webcam(const QCameraDevice& device, const CameraMode& mode) : m_camera(device)
{
    if (const QCameraFormat format = choose(device, mode); !format.isNull())
        m_camera.setCameraFormat(format);
    m_session.setCamera(&m_camera);
    m_session.setVideoSink(&m_sink);
    QObject::connect(&m_sink, &QVideoSink::videoFrameChanged, &m_camera,
                     [this](const QVideoFrame& picture) { take(picture); });
    QObject::connect(&m_camera, &QCamera::errorOccurred, &m_camera, [this] {
        if (const auto report = onState)
            report(DeviceState::Gone);
    });
    m_camera.start();
}

Webcam::~Webcam()
{
    m_sink.disconnect(&m_camera);
    m_camera.disconnect(&m_camera);
    m_camera.stop();
}

// Mapped, because turning it into an image needs a graphics card or takes ten times as long.
void Webcam::take(QVideoFrame picture)
{
    if (picture.pixelFormat() == QVideoFrameFormat::Format_Jpeg) {
        unpack(picture);
        return;
    }
    const AVPixelFormat layout = layoutOf(picture.pixelFormat());
    const auto report = onPicture;
    if (!report || layout == AV_PIX_FMT_NONE || !picture.map(QVideoFrame::ReadOnly))
        return;
    const Frame frame = makeFrame();
    frame->format = layout;
    frame->width = picture.width();
    frame->height = picture.height();
    for (int plane = 0; plane < picture.planeCount(); ++plane) {
        frame->data[plane] = picture.bits(plane);
        frame->linesize[plane] = picture.bytesPerLine(plane);
    }
    report(frame);
    picture.unmap();
}

// Some cameras send nothing but packed pictures, and newer versions of Qt hand them on as they are.
void Webcam::unpack(const QVideoFrame& picture)
{
    QImage image = picture.toImage().convertToFormat(QImage::Format_RGB32);
    const auto report = onPicture;
    if (!report || image.isNull())
        return;
    const Frame frame = makeFrame();
    frame->format = AV_PIX_FMT_BGRA;
    frame->width = image.width();
    frame->height = image.height();
    frame->data[0] = image.bits();
    frame->linesize[0] = int(image.bytesPerLine());
    report(frame);
}

} // namespace media

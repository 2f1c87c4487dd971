#include "media/devices/webcam.h"

#include "media/devices/cameralist.h"

#include <QCamera>
#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QMediaCaptureSession>
#include <QThread>
#include <QVideoFrame>
#include <QVideoSink>

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/pixfmt.h>
}

namespace media {

namespace {

constexpr auto patience = 200ms; // with a camera that is to close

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

// Lives in the camera's thread, and tells the event loop what there is.
class Webcam::Inside final : public QObject
{
public:
    Inside(Webcam& webcam, const QCameraDevice& device, const CameraMode& mode);
    ~Inside() override;
    void open();

private:
    void tell(std::function<void(Webcam&)> news);
    void take(QVideoFrame picture);
    void unpack(const QVideoFrame& picture);
    void send(const AVFrame& picture);

    Webcam& m_webcam; // the event loop's
    const std::weak_ptr<const void> m_life;
    QCamera m_camera;
    std::unique_ptr<QVideoSink> m_sink;
    std::unique_ptr<QMediaCaptureSession> m_session;
    std::weak_ptr<AVFrame> m_sent;
};

// The camera itself is made in the event loop, to which Qt's list of devices belongs.
Webcam::Inside::Inside(Webcam& webcam, const QCameraDevice& device, const CameraMode& mode)
    : m_webcam(webcam), m_life(webcam.m_life.watch()), m_camera(device, this)
{
    if (const QCameraFormat format = choose(device, mode); !format.isNull())
        m_camera.setCameraFormat(format);
}

Webcam::Inside::~Inside()
{
    if (m_sink)
        m_sink->disconnect(this);
    m_camera.stop();
}

// The sink comes first: Qt 6.4 sometimes stands still for good when it is added to a camera that runs.
void Webcam::Inside::open()
{
    m_sink = std::make_unique<QVideoSink>();
    m_session = std::make_unique<QMediaCaptureSession>();
    connect(m_sink.get(), &QVideoSink::videoFrameChanged, this, &Inside::take);
    m_session->setVideoSink(m_sink.get());
    m_session->setCamera(&m_camera); // this may take long
    if (thread()->isInterruptionRequested())
        return; // nobody wants it any more, and its light stays off
    m_camera.start();
    tell([](Webcam& webcam) { webcam.m_isOpen = true; });
}

void Webcam::Inside::tell(std::function<void(Webcam&)> news)
{
    QMetaObject::invokeMethod(
        qApp,
        [life = m_life, &webcam = m_webcam, news = std::move(news)] {
            if (!life.expired())
                news(webcam);
        },
        Qt::QueuedConnection);
}

// Mapped, because turning it into an image needs a graphics card or takes ten times as long.
void Webcam::Inside::take(QVideoFrame picture)
{
    if (picture.pixelFormat() == QVideoFrameFormat::Format_Jpeg) {
        unpack(picture);
        return;
    }
    const AVPixelFormat layout = layoutOf(picture.pixelFormat());
    if (layout == AV_PIX_FMT_NONE || !picture.map(QVideoFrame::ReadOnly))
        return;
    const Frame frame = makeFrame();
    frame->format = layout;
    frame->width = picture.width();
    frame->height = picture.height();
    for (int plane = 0; plane < picture.planeCount(); ++plane) {
        frame->data[plane] = picture.bits(plane);
        frame->linesize[plane] = picture.bytesPerLine(plane);
    }
    send(*frame);
    picture.unmap();
}

// Some cameras send nothing but packed pictures, and newer versions of Qt hand them on as they are.
void Webcam::Inside::unpack(const QVideoFrame& picture)
{
    QImage image = picture.toImage().convertToFormat(QImage::Format_RGB32);
    if (image.isNull())
        return;
    const Frame frame = makeFrame();
    frame->format = AV_PIX_FMT_BGRA;
    frame->width = image.width();
    frame->height = image.height();
    frame->data[0] = image.bits();
    frame->linesize[0] = int(image.bytesPerLine());
    send(*frame);
}

// The camera keeps its memory. An event loop that is busy gets one picture, and not all that it has missed.
void Webcam::Inside::send(const AVFrame& picture)
{
    if (!m_sent.expired())
        return;
    const Frame copy = makePicture({picture.width, picture.height}, picture.format);
    if (!copy || av_frame_copy(copy.get(), &picture) < 0)
        return;
    m_sent = copy;
    tell([copy](Webcam& webcam) {
        if (const auto report = webcam.onPicture)
            report(copy);
    });
}

Webcam::Webcam(const QCameraDevice& device, const CameraMode& mode)
    : m_thread(new QThread), m_inside(new Inside(*this, device, mode))
{
    m_inside->moveToThread(m_thread);
    QObject::connect(m_inside, &QObject::destroyed, m_thread, &QThread::quit, Qt::DirectConnection);
    QObject::connect(m_thread, &QThread::finished, m_thread, &QObject::deleteLater);
    m_thread->start();
    QMetaObject::invokeMethod(m_inside, &Inside::open);

    // Errors don't tell whether it was pulled out, or another program has it, and some systems report none.
    QObject::connect(&m_machine, &QMediaDevices::videoInputsChanged, &m_machine, [this, device] {
        if (const auto report = onState; report && !allCameras().contains(device))
            report(DeviceState::Gone);
    });
}

// One that runs is closed in a moment, and may be opened anew right away. Nobody waits for any other.
Webcam::~Webcam()
{
    m_thread->requestInterruption();
    m_inside->deleteLater();
    if (m_isOpen)
        m_thread->wait(QDeadlineTimer(patience));
}

} // namespace media

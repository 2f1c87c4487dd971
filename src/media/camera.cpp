#include "media/camera.h"

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/pixfmt.h>
}

namespace media {

namespace {

constexpr auto patience = 3s; // with a camera that gives nothing
constexpr auto unsteadiness = 8ms;

// The middle of a picture, in the shape of `size`. Its pixels stay where they are.
Frame middle(const AVFrame& picture, QSize size)
{
    const QSize whole(picture.width, picture.height);
    const QSize part = size.scaled(whole, Qt::KeepAspectRatio);
    Frame cut = makeFrame();
    std::copy(std::begin(picture.data), std::end(picture.data), cut->data);
    std::copy(std::begin(picture.linesize), std::end(picture.linesize), cut->linesize);
    cut->format = picture.format;
    cut->width = whole.width();
    cut->height = whole.height();
    cut->crop_left = cut->crop_right = size_t(whole.width() - part.width()) / 2;
    cut->crop_top = cut->crop_bottom = size_t(whole.height() - part.height()) / 2;
    av_frame_apply_cropping(cut.get(), AV_FRAME_CROP_UNALIGNED);
    return cut;
}

} // namespace

LocalCamera::LocalCamera(Scheduler& scheduler, QString name, std::unique_ptr<CameraSource> source,
                         const CameraMode& mode)
    : m_scheduler(scheduler), m_name(std::move(name)), m_mode(mode), m_source(std::move(source))
{
    m_source->onPicture = [this](const Frame& raw) { take(raw); };
    m_source->onState = [this](DeviceState state) { enter(state); };
    watch();
}

void LocalCamera::watch()
{
    m_silence = m_scheduler.after(patience, [this] {
        if (m_state == DeviceState::Running)
            enter(DeviceState::Stalled);
    });
}

void LocalCamera::enter(DeviceState state)
{
    if (std::exchange(m_state, state) == state)
        return;
    if (const auto report = onState)
        report(state);
}

double LocalCamera::currentFramesPerSecond() const
{
    const auto since = m_scheduler.now() - 1s;
    return double(std::count_if(m_recent.begin(), m_recent.end(), [=](auto time) { return time > since; }));
}

void LocalCamera::take(const Frame& raw)
{
    watch();
    const auto now = m_scheduler.now();
    if (now + unsteadiness < m_due || m_mode.framesPerSecond <= 0)
        return;
    const Scheduler::Duration interval(1000 / m_mode.framesPerSecond);
    m_due = std::max(m_due, now - interval) + interval;
    m_recent.push_back(now);
    while (m_recent.front() <= now - 1s)
        m_recent.pop_front();

    const Frame picture = fit(raw);
    if (!picture)
        return;
    const QSize wanted = m_picture.wantedSize();
    m_picture.show(m_previewScaler.toImage(*picture, wanted.isEmpty() ? m_mode.size : wanted), m_mode.size);
    const auto life = m_life.watch();
    raise(PictureTaken{picture});
    if (!life.expired())
        enter(DeviceState::Running);
}

Frame LocalCamera::fit(const Frame& raw)
{
    if (m_mode.size.isEmpty())
        return {};
    Frame fitting = makePicture(m_mode.size, AV_PIX_FMT_YUV420P);
    return fitting && m_scaler.scale(*middle(*raw, m_mode.size), *fitting) ? fitting : nullptr;
}

} // namespace media

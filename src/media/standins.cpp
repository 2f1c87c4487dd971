/*
 * Makes pictures and sound without devices, in a form from which their time can be read back. A
 * camera and a microphone run on ticks of the scheduler and hand what its clock yields to their
 * callbacks. paint() puts milliseconds into a row of fields for readTime(); speak() gives each
 * second a tone, from whose pitch readSecond() finds the second. Writer and reader share field(),
 * parity() and note(), so a change there concerns both.
 */
#include "media/standins.h"

#include <QLinearGradient>
#include <QPainter>
#include <cmath>
#include <numbers>

extern "C" {
#include <libavutil/frame.h>
#include <libavutil/pixfmt.h>
}

using namespace Qt::StringLiterals;

namespace media {

const QString StandIns::cameraName = u"Practice camera"_s;
const QString StandIns::voiceName = u"Practice microphone"_s;

namespace {

// The time stands in a row of black and white fields: a white and a black one, sixteen bits, and their parity
// twice, the second time reversed.
constexpr int bits = 16;
constexpr int fields = bits + 4;
constexpr double cameraShape = 4. / 3;

// 1 when an odd number of bits is set. One misread bit is therefore noticed, while two cancel each
// other out.
int parity(int value)
{
    int sum = 0;
    for (int bit = 0; bit < bits; ++bit)
        sum ^= value >> bit & 1;
    return sum;
}

// Where the row lies in a picture from which above and below the same amount may have been cut.
QRectF row(QSizeF size)
{
    // The uncut height follows from the width. 640x360 counts as 640x480 with 60 lines cut above,
    // so the row begins at 67.2 - 60 = 7.2 and covers the same part of the scene as before.
    const double whole = std::max(size.width() / cameraShape, size.height());
    const double cut = (whole - size.height()) / 2;
    return {0, 0.14 * whole - cut, size.width(), 0.05 * whole};
}

QRectF field(QSizeF size, int index)
{
    const QRectF all = row(size);
    return {all.left() + all.width() / fields * index, all.top(), all.width() / fields, all.height()};
}

// Digits of seven strokes, because a machine without a display may have no fonts.
void paintDigit(QPainter& painter, QRectF box, int digit)
{
    // Bit i of a digit's entry turns on places[i], so both tables must keep the same order.
    static constexpr int strokes[] = {0x3f, 0x06, 0x5b, 0x4f, 0x66, 0x6d, 0x7d, 0x07, 0x7f, 0x6f};
    const double w = box.width(), h = box.height(), t = w / 5;
    const QRectF places[] = {{0, 0, w, t},          {w - t, 0, t, h / 2}, {w - t, h / 2, t, h / 2},
                             {0, h - t, w, t},      {0, h / 2, t, h / 2}, {0, 0, t, h / 2},
                             {0, (h - t) / 2, w, t}};
    for (int i = 0; i < 7; ++i) {
        if (strokes[digit] >> i & 1)
            painter.fillRect(places[i].translated(box.topLeft()), Qt::white);
    }
}

void paintClock(QPainter& painter, QPointF corner, double height, std::chrono::seconds time)
{
    const int minutes = int(time.count() / 60 % 100), seconds = int(time.count() % 60);
    const double width = height / 2, step = width * 1.4;
    painter.fillRect(QRectF(corner, QSizeF(step * 4.9, height * 1.6)), QColor(0, 0, 0, 150));
    QPointF at = corner + QPointF(width * 0.5, height * 0.3);
    for (const int digit : {minutes / 10, minutes % 10, seconds / 10, seconds % 10}) {
        paintDigit(painter, {at, QSizeF(width, height)}, digit);
        at.rx() += step;
    }
}

struct Look
{
    QRgb wall, pullover, hair, skin;
};
constexpr Look looks[] = {{0xa9cbe0, 0x2f5d62, 0x5b3a29, 0xe8b796},
                          {0xe3d3b4, 0x8c3b45, 0x1f1a17, 0x9a6a4b},
                          {0xc4dcc0, 0x35507a, 0xc9963f, 0xf0c6a8},
                          {0xd8c6df, 0xc07a2c, 0x2b1d18, 0xc48a63},
                          {0xc9d0d6, 0x4b6b3c, 0x8a8a8a, 0xe3ab8a}};

// Somebody before a wall, who moves a little.
void paintClassmate(QPainter& painter, QSizeF size, double seconds, const Look& look)
{
    QLinearGradient wall(0, 0, 0, size.height());
    wall.setColorAt(0, QColor(look.wall).lighter(108));
    wall.setColorAt(1, QColor(look.wall).darker(125));
    painter.fillRect(QRectF({}, size), wall);
    const double unit = size.height() / 10;
    painter.translate(size.width() / 2 + unit * 0.4 * std::sin(seconds), size.height() * 0.56);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(look.pullover));
    painter.drawRoundedRect(QRectF(-2.8 * unit, 2 * unit, 5.6 * unit, 5 * unit), 2 * unit, 2 * unit);
    painter.setBrush(QColor(look.hair));
    painter.drawEllipse(QPointF(0, -0.5 * unit), 1.9 * unit, 2.1 * unit);
    painter.setBrush(QColor(look.skin));
    painter.drawEllipse(QPointF(0, 0), 1.6 * unit, 1.9 * unit);
    painter.setBrush(QColor(0x3a2a22));
    const double eye = std::fmod(seconds, 4) < 0.15 ? 0.03 : 0.17; // now and then they close
    for (const int side : {-1, 1})
        painter.drawEllipse(QPointF(side * 0.6 * unit, -0.2 * unit), 0.15 * unit, eye * unit);
    painter.setBrush(QColor(0xa8483f));
    const double mouth = std::fmod(seconds, 1) < 0.4 ? 0.3 : 0.08; // speaks when the voice does
    painter.drawEllipse(QPointF(0, 0.9 * unit), 0.5 * unit, mouth * unit);
    // The figure was drawn around the middle of its face; the clock and the fields that follow
    // count from the picture's corner.
    painter.resetTransform();
}

class PaintedCamera final : public CameraSource
{
public:
    PaintedCamera(Scheduler& scheduler, const CameraMode& mode, StandIns::Painter painter)
        : m_scheduler(scheduler), m_size(mode.size), m_painter(std::move(painter))
    {
        // At least 1, since it divides below. Whole milliseconds make 30 pictures a second come
        // every 33 ms.
        const int rate = std::clamp(mode.framesPerSecond, 1, 30);
        m_tick = m_scheduler.every(Scheduler::Duration(1000 / rate), [this] { take(); });
    }

private:
    void take()
    {
        const QImage image = m_painter(m_size, m_scheduler.now());
        const Frame frame = makeFrame();
        frame->width = image.width();
        frame->height = image.height();
        frame->format = AV_PIX_FMT_RGB32;
        // The frame only borrows the pixels of the image, which goes when this method returns.
        // Whoever wants them longer must copy them during the call.
        frame->data[0] = const_cast<uchar*>(image.constBits());
        frame->linesize[0] = int(image.bytesPerLine());
        if (const auto report = onPicture)
            report(frame);
    }

    Scheduler& m_scheduler;
    QSize m_size;
    StandIns::Painter m_painter;
    Timer m_tick;
};

class SpokenClock final : public VoiceSource
{
public:
    explicit SpokenClock(Scheduler& scheduler) : m_scheduler(scheduler), m_time(scheduler.now())
    {
        m_tick = m_scheduler.every(blockTime, [this] { speak(); });
    }

private:
    void speak()
    {
        std::vector<qint16> samples;
        const auto now = m_scheduler.now();
        // Each tick makes up for all the time since the last one, so a late tick brings more
        // samples instead of a gap. After 3 s without a tick only the last second is spoken.
        m_time = std::max(m_time, now - 1s);
        for (; m_time < now; m_time += 1ms) {
            for (int i = 0; i < voiceRate / 1000; ++i)
                samples.push_back(StandIns::speak(double(m_time.count()) / 1000 + double(i) / voiceRate));
        }
        if (const auto report = onSamples)
            report(samples);
    }
    Scheduler& m_scheduler;
    Scheduler::Duration m_time;
    Timer m_tick;
};

} // namespace

std::unique_ptr<CameraSource> StandIns::openCamera(const QString& name, const CameraMode& mode)
{
    return cameras().contains(name) ? std::make_unique<PaintedCamera>(m_scheduler, mode, painter) : nullptr;
}

std::unique_ptr<VoiceSource> StandIns::openMicrophone(const QString& name)
{
    return microphones().contains(name) ? std::make_unique<SpokenClock>(m_scheduler) : nullptr;
}

QImage StandIns::paint(QSize size, std::chrono::milliseconds time, int look)
{
    QImage image(size, QImage::Format_RGB32);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    paintClassmate(painter, size, double(time.count()) / 1000, looks[size_t(look) % std::size(looks)]);
    paintClock(painter, {size.width() * 0.03, size.height() * 0.8}, size.height() * 0.08,
               std::chrono::duration_cast<std::chrono::seconds>(time));
    painter.setRenderHint(QPainter::Antialiasing, false);
    // Sixteen bits of milliseconds begin anew after 65,536: at 70,000 the fields say 4464. The
    // lowest bit stands furthest left, after the white and the black field.
    const int value = int(time.count() & 0xffff);
    const int all = 1 | value << 2 | parity(value) << (bits + 2) | (1 - parity(value)) << (bits + 3);
    for (int i = 0; i < fields; ++i)
        painter.fillRect(field(size, i), all >> i & 1 ? Qt::white : Qt::black);
    return image;
}

std::optional<int> StandIns::readTime(const QImage& picture)
{
    int all = 0;
    for (int i = 0; i < fields; ++i) {
        const QPoint center = field(picture.size(), i).center().toPoint();
        // So much may have been cut that the row is gone: at 640x300 its middle would lie about 11
        // lines above the picture.
        if (!picture.rect().contains(center))
            return std::nullopt;
        all |= (qGray(picture.pixel(center)) > 127) << i;
    }
    const int value = all >> 2 & 0xffff, check = all >> (bits + 2);
    // The first two fields refuse a picture that is all white or all black. The parity pair must
    // also be 1 or 2, as its two fields always differ.
    const bool isSound = (all & 3) == 1 && check == (parity(value) ? 1 : 2);
    return isSound ? std::optional(value) : std::nullopt;
}

qint16 StandIns::speak(double time)
{
    constexpr double length = 0.4, fade = 0.02;
    const double second = std::floor(time), in = time - second;
    // Rises and falls within 20 ms, as a hard edge would click: 10 ms into a second it is at half,
    // and after 0.4 s the clamp keeps it silent. The mouth in paintClassmate() is open for the
    // same 0.4 s.
    const double loudness = std::clamp(std::min(in, length - in) / fade, 0., 1.);
    return qint16(6000 * loudness * std::sin(2 * std::numbers::pi * note(int(second)) * in));
}

std::optional<int> StandIns::readSecond(std::span<const qint16> samples, int rate)
{
    // The full tone measures about 36, the pause 0. No samples at all also give 0, which keeps the
    // division by their number below from being reached.
    if (loudness(samples) < 10)
        return std::nullopt;
    int crossings = 0;
    for (size_t i = 1; i < samples.size(); ++i)
        crossings += (samples[i - 1] < 0) != (samples[i] < 0);
    // A wave crosses zero twice: 20 crossings in 960 samples at 48,000 a second are 500 Hz.
    // Silence among the samples lowers the result, so they should lie within one tone. The next
    // line counts steps from note(0), which takes equal steps between notes.
    const double pitch = crossings / 2. * rate / double(samples.size());
    return int(std::lround((pitch - note(0)) / (note(1) - note(0))));
}

} // namespace media

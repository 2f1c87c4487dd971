#include "tests/recording/screen/pastclass.h"

#include <QBuffer>
#include <QGuiApplication>

extern "C" {
#include <libavutil/log.h>
}

using namespace Qt::StringLiterals;

namespace {

QByteArray picture()
{
    QImage image(60, 45, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer file;
    image.save(&file, "PNG");
    return file.data();
}

// The documents of a whole class, each behind a line with "#" and its name. What else is asked for is a
// picture, or isn't there.
class Player : public PastClass
{
public:
    explicit Player(const QByteArray& all)
    {
        http.answer = [this](const HttpRequest& request) {
            const HttpReply reply = answer(request.url);
            static const QByteArray aPicture = picture();
            const QString path = request.url.path();
            const bool isPicture = path.endsWith(".jpg"_L1) || path.endsWith(".png"_L1);
            return isPicture && !reply.ok() ? FakeHttp::page(aPicture) : reply;
        };
        for (const QByteArray& document : ('\n' + all).split('#')) {
            const qsizetype name = document.indexOf('\n');
            if (name > 0)
                documents.insert(QString::fromLatin1(document.first(name)), document.sliced(name + 1));
        }
        recording.LoadResourses(u"http://store/here"_s, u"r7"_s);
        wait();
    }
    void goTo(double moment)
    {
        recording.changeSliderValueHandler(moment);
        if (recording.isPlaying())
            recording.playPauseClickHandler();
        wait();
    }
    void wait()
    {
        for (int i = 0; i < 10; ++i) {
            time.advance(i == 9 ? 40s : 100ms); // whoever waits for what never comes has given up by then
            for (auto* connection : std::vector(media.connections)) {
                if (connection->isTrying())
                    connection->accept();
            }
        }
    }

    recording::Recording recording{platform, recording::makeParts};
};

} // namespace

// Whoever has seen other moments before must see the same as somebody who jumps straight to the last one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static int argc = 1;
    static char name[] = "fuzz";
    static char* argv[] = {name, nullptr};
    static const bool offscreen = qputenv("QT_QPA_PLATFORM", "offscreen");
    static const QGuiApplication app(argc, argv);
    Q_UNUSED(offscreen)
    av_log_set_level(AV_LOG_QUIET);

    const QByteArray all(reinterpret_cast<const char*>(data), qsizetype(size));
    Player played(all), jumped(all);
    if (played.recording.state() != recording::Recording::Ready)
        return 0;
    const double length = played.recording.recordingDuration();
    for (const double part : {0.1, 0.3, 0.5, 0.2, 0.7})
        played.goTo(length * part);
    played.goTo(length * 0.9);
    jumped.goTo(length * 0.9);
    if (played.recording.describe() != jumped.recording.describe())
        abort();
    return 0;
}

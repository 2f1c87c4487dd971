/*
 * Runs the whole program without a display as a client that its parent steers through standard
 * input and hears through standard output. Lines of two numbers become touches through Finger,
 * while the wrapped transport, the window's frames and Ear print stamped lines by tell. Frames are
 * told only from "ready" on, which comes 12 s after the start if the class is running by then.
 * runAsBoth picks between this client and the measuring parent by the number of arguments.
 */
#include "inkclient.h"

#include "app/program.h"
#include "base/eventloopscheduler.h"
#include "device/filestores.h"
#include "device/localdevice.h"
#include "device/localsystem.h"
#include "device/storekey.h"
#include "display/treeitem.h"
#include "media/engine.h"
#include "media/soundreserve.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"
#include "rtmp/tcptransport.h"
#include "shell/guardedapplication.h"
#include "skins/typefaces.h"
#include "stamps.h"
#include "whiteboard/window/whiteboardwindow.h"

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>
#include <QSocketNotifier>
#include <QTemporaryDir>
#include <QTest>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

void tell(const char* step, Moment moment = now())
{
    std::printf("%s %lld\n", step, (long long)moment.time_since_epoch().count());
    // The output is a pipe and would be held back until its buffer is full; the parent waits for
    // each line.
    std::fflush(stdout);
}

// A frame holds what had come before its contents were taken over.
void watchFrames(QQuickWindow& window)
{
    // Carries the beginning from one signal to the other; both lambdas share it, so it outlives
    // this call.
    auto begun = std::make_shared<Moment>();
    QObject::connect(
        &window, &QQuickWindow::afterAnimating, &window, [begun] { *begun = now(); }, Qt::DirectConnection);
    // Both stamps are told at the swap, so "frame" comes just before its "shown" although its time
    // is earlier. The direct connection runs this in the thread that swaps; a queued one would
    // stamp late.
    QObject::connect(
        &window, &QQuickWindow::frameSwapped, &window,
        [begun] {
            tell("frame", *begun);
            tell("shown");
        },
        Qt::DirectConnection);
}

// Plays what is heard as a loudspeaker does, and tells each gap.
class Ear
{
public:
    // Called for each block heard. m_ready is the sound still in reserve: it shrinks by the time
    // since the last block and grows by the length of the new one. Below zero, the loudspeaker has
    // run dry.
    void hear()
    {
        // Counts sound and not time: one "second" for as many blocks as fill 1000 ms.
        if (++m_blocks % (1000ms / media::blockTime) == 0)
            tell("second");
        const Moment moment = now();
        const auto pause = std::chrono::duration_cast<Scheduler::Duration>(moment - m_last);
        m_last = moment;
        m_ready -= pause;
        if (m_ready < 0ms) {
            // m_last starts a day back, so the first block fills the reserve without counting as a
            // gap.
            if (pause < 1h)
                tell("gap");
            m_ready = m_reserve.refill(pause) * media::blockTime;
        }
        // The cap keeps a burst of blocks from piling up sound that would hide later gaps.
        m_ready = std::min(m_ready + media::blockTime, 2 * media::SoundReserve::most * media::blockTime);
    }

private:
    int m_blocks = 0;
    media::SoundReserve m_reserve;
    Moment m_last = now() - 24h;
    Scheduler::Duration m_ready{0};
};

class Finger final : public QObject
{
public:
    // As the window's event filter it sees each event before the window does.
    explicit Finger(QQuickWindow& window) : m_window(window) { window.installEventFilter(this); }
    void put(const QPoint& point)
    {
        auto touch = QTest::touchEvent(&m_window, m_screen, false);
        // The first point presses and all later ones move. The finger is never lifted, so they
        // belong to one touch.
        if (std::exchange(m_isDown, true))
            touch.move(0, point, &m_window);
        else
            touch.press(0, point, &m_window);
        // With false, commit does not turn the event loop itself; put is called from a handler
        // that this loop runs.
        touch.commit(false);
    }

private:
    // The test's touch rests a millisecond before it gets here.
    bool eventFilter(QObject*, QEvent* event) override
    {
        if (event->isPointerEvent())
            tell("touch");
        // Lets the event go on to the window.
        return false;
    }

    QQuickWindow& m_window;
    QPointingDevice* m_screen = QTest::createTouchDevice();
    bool m_isDown = false;
};

} // namespace

int runInkClient(const QString& link, const QString& name, const QString& web, const QString& mediaPort)
{
    // Declared before all that is given its path, so the folder is removed only after they are
    // gone.
    const QTemporaryDir folder;
    EventLoopScheduler scheduler;
    Settings settings;
    for (const auto& service : {u"webService"_s, u"socialDialog"_s, u"socialProfile"_s})
        settings.set(service, web);
    settings.set(u"mediaServer"_s, u"127.0.0.1"_s);
    settings.set(u"mediaPorts"_s, mediaPort);
    FileStores stores(folder.path(), [&] { return loadStoreKey(folder.path()); });
    NetworkHttpClient http(scheduler);
    LocalDevice device(scheduler, settings);
    LocalSystem system(folder.path());
    // Wraps each connection made, so "read" is told before the program handles the bytes and
    // "written" after they were handed to the socket.
    const rtmp::Connector connector = [&](const rtmp::Address& address) -> std::unique_ptr<rtmp::Transport> {
        return std::make_unique<StampedTransport>(
            rtmp::tcpConnector(scheduler)(address), [] { tell("read"); }, [] { tell("written"); });
    };
    media::StandIns hardware(scheduler);
    Ear ear;
    hardware.onHeard = [&](const media::Block&) { ear.hear(); };
    const auto media = media::makeEngine(scheduler, http, hardware);
    Platform platform{scheduler,
                      http,
                      stores,
                      device,
                      system,
                      settings,
                      [&] {
                          return rtmp::makeConnection(scheduler, connector); },
                      *media};
    Typefaces::load();
    Program program(platform);
    program.start(link, name);
    QQmlApplicationEngine engine;
    engine.addImportPath(u"qrc:/"_s);
    engine.setInitialProperties({{u"program"_s, QVariant::fromValue(&program)}});
    engine.load(QUrl(u"qrc:/Classroom/App/Main.qml"_s));
    // If Main.qml fails to load, the list is empty and value(0) gives null, which ends the client
    // with 1.
    auto* const window = qobject_cast<QQuickWindow*>(engine.rootObjects().value(0));
    if (!window)
        return 1;

    Finger finger(*window);
    QSocketNotifier input(STDIN_FILENO, QSocketNotifier::Read);
    QObject::connect(&input, &QSocketNotifier::activated, window, [&] {
        char line[64];
        // One read is taken as one line: "100 300" gives two words and is put, any other number of
        // words is passed over.
        const auto length = read(STDIN_FILENO, line, sizeof line);
        // Zero means that the parent has closed the pipe, the sign to end.
        if (length <= 0)
            QCoreApplication::quit();
        // quit() only asks the loop to end, so this still runs. A failed read's -1 becomes 0, and
        // the empty text splits into one word, which puts no point.
        const QList<QByteArray> point = QByteArray(line, std::max<qsizetype>(length, 0)).trimmed().split(' ');
        if (point.size() == 2)
            finger.put({point[0].toInt(), point[1].toInt()});
    });
    // The class has filled itself when its toolbar has come and gone.
    Timer settled = scheduler.after(12s, [&] {
        auto* const liveClass = program.liveClass();
        if (!liveClass || liveClass->state() != VirtualClassView::Running) {
            std::fputs("The class was not reached.\n", stderr);
            // Becomes the result of exec() below and so the process's exit code.
            QCoreApplication::exit(1);
            return;
        }
        auto* const board =
            qobject_cast<WhiteboardWindow*>(liveClass->container()->panels.wbContainer->object());
        liveClass->bar()->okEchoAdvice(); // nobody writes under a dialog
        // The tool must be chosen and the frames watched before "ready", since the parent sends
        // its first point upon that.
        board->tools()->toolChange(u"freehand"_s);
        watchFrames(*window);
        tell("ready");
    });
    return QGuiApplication::exec();
}

int runAsBoth(int argc, char** argv, const std::function<int()>& measure)
{
    // Both must be set before the application is made, which chooses its platform then.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    const GuardedApplication app(argc, argv);
    const QStringList words = QCoreApplication::arguments();
    // The program's name and the four words that Client passes make five; an empty name still
    // counts as a word. The slow tablet's single percent makes two and leads to measure.
    return words.size() == 5 ? runInkClient(words[1], words[2], words[3], words[4]) : measure();
}

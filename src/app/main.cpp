#include "app/painter.h"
#include "app/program.h"
#include "app/screenshots.h"
#include "app/startoptions.h"
#include "base/eventloopscheduler.h"
#include "device/filestores.h"
#include "device/localdevice.h"
#include "device/localsystem.h"
#include "device/storekey.h"
#include "media/devices/machinedevices.h"
#include "media/engine.h"
#include "media/standins.h"
#include "net/networkhttpclient.h"
#include "rtmp/tunnel.h"
#include "shell/addresses.h"
#include "shell/guardedapplication.h"
#include "skins/typefaces.h"

#include <QNetworkAccessManager>
#include <QQmlApplicationEngine>
#include <QQmlNetworkAccessManagerFactory>
#include <QQuickWindow>
#include <QStandardPaths>

#ifdef __GLIBC__
#include <malloc.h>
#endif

using namespace Qt::StringLiterals;

extern const char* const revision; // of the sources, written by each build

namespace {

HomeNetwork homeNetwork(const Settings& settings)
{
    const QString web = addresses::web(settings, u"restApi"_s, {});
    return HomeNetwork({QUrl(web).host(), addresses::mediaServer(settings)});
}

// Views ask the network for nothing: what lies outside comes by Platform::http, which has limits and keeps
// out of the home network.
struct NoNetwork final : QNetworkAccessManager
{
    using QNetworkAccessManager::QNetworkAccessManager;
    QNetworkReply* createRequest(Operation operation, const QNetworkRequest&, QIODevice* body) override
    {
        return QNetworkAccessManager::createRequest(operation, QNetworkRequest(), body); // fails
    }
};
struct NoNetworkForViews final : QQmlNetworkAccessManagerFactory
{
    QNetworkAccessManager* create(QObject* parent) override { return new NoNetwork(parent); }
};

// Elsewhere nobody could tap an invitation.
bool isOnDesktop()
{
    return QGuiApplication::platformName().startsWith(u"wayland") ||
           QGuiApplication::platformName() == u"xcb";
}

// Whoever asks for the options or the version reads the answer, often without a display.
bool isOnlyAsked(int argc, char** argv)
{
    const QStringList questions{u"-h"_s, u"--help"_s, u"--help-all"_s, u"-v"_s, u"--version"_s};
    return std::any_of(argv + 1, argv + argc,
                       [&](const char* one) { return questions.contains(QString::fromLocal8Bit(one)); });
}

// After the first large picture the C library keeps as much for the next one, in each thread that had one:
// nine shared screens left 100 MB that nobody used. What is larger than this goes back to the system at once.
// A stream's pictures don't pay for that, since they share the memory of a pool.
void returnLargeMemory()
{
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
#endif
}

} // namespace

int main(int argc, char** argv)
{
    returnLargeMemory();
    QCoreApplication::setApplicationName(u"classroom"_s);
    QCoreApplication::setApplicationVersion(IpadVC::version() + u'-' + QLatin1String(revision));
    if (isOnlyAsked(argc, argv)) {
        const QCoreApplication answering(argc, argv);
        const StartOptions answer(QCoreApplication::arguments());
    }
    GuardedApplication app(argc, argv);
    choosePainter();
    const StartOptions options(QCoreApplication::arguments());

    EventLoopScheduler scheduler;
    Settings settings = options.settings();
    const QString folder = options.storeFolder();
    const QString link = options.link();
    LocalSystem system(folder);
    if (system.handOver(link)) {
        std::puts("This client is open already.");
        if (!link.isEmpty())
            std::puts(
                "It follows the link. If a class is open there, leave that first and open the link again.");
        return options.screenshots().isEmpty() ? 0 : 3;
    }
    system.listen();

    const bool isTrial = settings.flag(u"trial"_s);
    FileStores stores(folder, [&] {
        const auto secrets = isTrial ? nullptr : SecretService::ofDesktop();
        return loadStoreKey(folder, secrets.get());
    });
    const HomeNetwork home = homeNetwork(settings);
    NetworkHttpClient http(scheduler, &home);
    LocalDevice device(scheduler, settings);
    QObject::connect(&device, &DeviceInfo::networkChanged, [&http] { http.leaveConnections(); });
    media::MachineDevices devices(scheduler);
    media::StandIns standIns(scheduler);
    media::MachineOrStandIns trialDevices(devices, standIns); // nobody would want them in a real class
    const auto media =
        media::makeEngine(scheduler, http, isTrial ? static_cast<media::Hardware&>(trialDevices) : devices,
                          QStandardPaths::writableLocation(QStandardPaths::CacheLocation));
    Platform platform{scheduler,
                      http,
                      stores,
                      device,
                      system,
                      settings,
                      rtmp::connectionMaker(scheduler, rtmp::networkConnector(scheduler, http)),
                      *media};

    Typefaces::load();
    Program program(platform);
    program.start(link, options.userName());
    if (isOnDesktop())
        options.linkHandler(program.application().schemes()).install();

    NoNetworkForViews noNetwork;
    QQmlApplicationEngine engine;
    engine.setNetworkAccessManagerFactory(&noNetwork);
    engine.addImportPath(u"qrc:/"_s);
    engine.setInitialProperties(
        {{u"program"_s, QVariant::fromValue(&program)},
         {u"form"_s, options.isInWindow() ? QWindow::Windowed : QWindow::FullScreen}});
    engine.load(QUrl(u"qrc:/Classroom/App/Main.qml"_s));
    if (engine.rootObjects().isEmpty())
        return 1;

    std::unique_ptr<Screenshots> screenshots;
    if (!options.screenshots().isEmpty()) {
        auto* window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
        screenshots =
            std::make_unique<Screenshots>(program, platform, *window, options.screenshots(), !link.isEmpty());
    }
    const int result = QGuiApplication::exec();
    if (screenshots && !link.isEmpty() && !screenshots->reachedClass()) {
        std::puts("The class was not reached.");
        return 3;
    }
    return result;
}

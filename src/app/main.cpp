#include "app/program.h"
#include "app/screenshots.h"
#include "base/eventloopscheduler.h"
#include "device/desktopentry.h"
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

#include <QCommandLineParser>
#include <QFileInfo>
#include <QQmlApplicationEngine>
#include <QQmlNetworkAccessManagerFactory>
#include <QQuickWindow>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

void read(QCommandLineParser& options, const QStringList& arguments)
{
    options.setApplicationDescription(u"Joins a live class."_s);
    options.addHelpOption();
    options.addVersionOption();
    options.addPositionalArgument(u"link"_s, u"A class link to open."_s, u"[link]"_s);
    options.addOptions({
        {u"settings"_s, u"A file of settings, name=value."_s, u"file"_s},
        {u"set"_s, u"One setting; may be repeated."_s, u"name=value"_s},
        {u"store"_s, u"Where this client keeps its data."_s, u"folder"_s},
        {u"practice"_s, u"The web address of a practice classroom; everything is asked there."_s,
         u"address"_s},
        {u"media"_s, u"Host and port of its media server."_s, u"host:port"_s},
        {u"link"_s, u"A class to enter at once."_s, u"link"_s},
        // Not "name": on X11 Qt keeps that one for itself.
        {u"user"_s, u"The name to enter it with."_s, u"name"_s},
        {u"screenshots"_s, u"Leave a picture of every screen in this folder, then end."_s, u"folder"_s},
    });
    options.process(arguments);
}

void fill(Settings& settings, const QCommandLineParser& options)
{
    if (options.isSet(u"settings"_s) && !settings.load(options.value(u"settings"_s)))
        qWarning("cannot read %s", qPrintable(options.value(u"settings"_s)));
    if (options.isSet(u"practice"_s)) {
        const QString web = options.value(u"practice"_s);
        const QStringList media = options.value(u"media"_s).split(u':');
        settings.set(u"webService"_s, web);
        settings.set(u"socialDialog"_s, web);
        settings.set(u"socialProfile"_s, web);
        settings.set(u"socialLoginId"_s, u"1"_s);
        settings.set(u"mediaServer"_s, media.value(0));
        settings.set(u"mediaPorts"_s, media.value(1));
        settings.set(u"defaultMedia"_s, u"rtmp://%1/cfx/st/"_s.arg(options.value(u"media"_s)));
        settings.set(u"protectedMedia"_s, u"rtmpe://%1/cfx/st/"_s.arg(options.value(u"media"_s)));
        settings.set(u"trial"_s, u"1"_s);
    }
    for (const auto& one : options.values(u"set"_s))
        settings.set(one.section(u'=', 0, 0), one.section(u'=', 1));
}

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

// Invitations and the browser's answer to a sign-in open the same client again, with the same store.
void openAddressesHere(const QStringList& schemes, const QString& storeFolder,
                       const QCommandLineParser& options)
{
    if (!QGuiApplication::platformName().startsWith(u"wayland") && QGuiApplication::platformName() != u"xcb")
        return; // there is no desktop where somebody could tap one
    QStringList command{QCoreApplication::applicationFilePath(),
                        u"--store="_s + QFileInfo(storeFolder).absoluteFilePath()};
    for (const auto& option : {u"settings"_s, u"set"_s, u"practice"_s, u"media"_s}) {
        for (const auto& value : options.values(option))
            command.append(u"--%1=%2"_s.arg(option, value));
    }
    DesktopEntry{command, schemes}.install();
}

} // namespace

int main(int argc, char** argv)
{
    GuardedApplication app(argc, argv);
    QCoreApplication::setApplicationName(u"classroom"_s);
    QCoreApplication::setApplicationVersion(IpadVC::version());
    QCommandLineParser options;
    read(options, QCoreApplication::arguments());

    EventLoopScheduler scheduler;
    Settings settings;
    fill(settings, options);
    const QString folder = options.isSet(u"store"_s)
                               ? options.value(u"store"_s)
                               : QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
    const QString link =
        options.isSet(u"link"_s) ? options.value(u"link"_s) : options.positionalArguments().value(0);
    LocalSystem system(folder);
    if (system.handOver(link)) {
        std::puts("This client is open already.");
        if (!link.isEmpty())
            std::puts(
                "It follows a link only from its screen for class links. If that was not on view, choose "
                "\"Enter a class link\" there and open the link again.");
        return options.isSet(u"screenshots"_s) ? 3 : 0;
    }
    system.listen();

    const bool isTrial = settings.flag(u"trial"_s);
    const auto secrets = isTrial ? nullptr : SecretService::ofDesktop();
    FileStores stores(folder, loadStoreKey(folder, secrets.get()));
    const HomeNetwork home = homeNetwork(settings);
    NetworkHttpClient http(scheduler, &home);
    LocalDevice device(scheduler, settings);
    media::MachineDevices devices(scheduler);
    media::StandIns standIns(scheduler);
    media::MachineOrStandIns trialDevices(devices, standIns); // nobody would want them in a real class
    const auto media =
        media::makeEngine(scheduler, http, isTrial ? static_cast<media::Hardware&>(trialDevices) : devices,
                          QStandardPaths::writableLocation(QStandardPaths::CacheLocation));
    Platform platform{
        scheduler,
        http,
        stores,
        device,
        system,
        settings,
        [&] { return rtmp::makeConnection(scheduler, rtmp::networkConnector(scheduler, http)); },
        *media};

    Typefaces::load();
    Program program(platform);
    program.start(link, options.value(u"user"_s));
    openAddressesHere(program.application().schemes(), folder, options);

    NoNetworkForViews noNetwork;
    QQmlApplicationEngine engine;
    engine.setNetworkAccessManagerFactory(&noNetwork);
    engine.addImportPath(u"qrc:/"_s);
    engine.setInitialProperties({{u"program"_s, QVariant::fromValue(&program)}});
    engine.load(QUrl(u"qrc:/Classroom/App/Main.qml"_s));
    if (engine.rootObjects().isEmpty())
        return 1;

    std::unique_ptr<Screenshots> screenshots;
    if (options.isSet(u"screenshots"_s)) {
        auto* window = qobject_cast<QQuickWindow*>(engine.rootObjects().first());
        screenshots = std::make_unique<Screenshots>(program, platform, *window,
                                                    options.value(u"screenshots"_s), !link.isEmpty());
    }
    const int result = QGuiApplication::exec();
    if (screenshots && !link.isEmpty() && !screenshots->reachedClass()) {
        std::puts("The class was not reached.");
        return 3;
    }
    return result;
}

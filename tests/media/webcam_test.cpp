#include "base/eventloopscheduler.h"
#include "media/devices/machinedevices.h"
#include "tests/rtmp/otherprograms.h"

#include <QStandardPaths>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// A desktop's PipeWire, from which Qt takes cameras on Debian 12, and a webcam that somebody plugs in and
// pulls out. Before there is a session manager the webcam gives nothing, as one that another program has.
class Desktop
{
public:
    static bool isPossible()
    {
        return QT_VERSION < QT_VERSION_CHECK(6, 5, 0) &&
               std::ranges::none_of(
                   QStringList{u"dbus-daemon"_s, u"pipewire"_s, u"wireplumber"_s},
                   [](auto& program) { return QStandardPaths::findExecutable(program).isEmpty(); });
    }
    Desktop()
    {
        for (const char* place : {"XDG_RUNTIME_DIR", "XDG_STATE_HOME"})
            qputenv(place, m_folder.path().toUtf8());
        const QString bus = u"unix:path="_s + m_folder.filePath(u"bus"_s);
        qputenv("DBUS_SESSION_BUS_ADDRESS", bus.toUtf8());
        start(u"dbus-daemon"_s, {u"--session"_s, u"--nofork"_s, u"--address="_s + bus}, u"bus"_s);
        start(u"pipewire"_s, {}, u"pipewire-0"_s);
    }
    void startSession()
    {
        m_programs.emplace_back(std::make_unique<OtherProgram>(u"wireplumber"_s, QStringList{}));
    }
    void plugIn()
    {
        control(
            {u"create-node"_s, u"spa-node-factory"_s,
             u"{ factory.name=videotestsrc library.name=videotestsrc/libspa-videotestsrc object.linger=true "
             "media.class=Video/Source media.role=Camera node.name=webcam node.description=Webcam }"_s});
    }
    void pullOut() { control({u"destroy"_s, u"webcam"_s}); }

private:
    void start(const QString& name, const QStringList& arguments, const QString& socket)
    {
        m_programs.push_back(std::make_unique<OtherProgram>(name, arguments));
        EXPECT_TRUE(waitFor([&] { return QFile::exists(m_folder.filePath(socket)); }));
    }
    static void control(const QStringList& arguments)
    {
        EXPECT_EQ(QProcess::execute(u"pw-cli"_s, arguments), 0);
    }

    QTemporaryDir m_folder;
    std::vector<std::unique_ptr<OtherProgram>> m_programs;
};

} // namespace

TEST(Webcam, holdsUpNobodyWhateverItDoes)
{
    if (!Desktop::isPossible())
        GTEST_SKIP()
            << "only on Debian 12 with PipeWire, which scripts/test installs where nobody has a desktop";
    Desktop desktop;
    desktop.plugIn();
    EventLoopScheduler scheduler;
    media::MachineDevices devices(scheduler);
    const QList<QString> one{u"Webcam"_s};
    std::unique_ptr<media::CameraSource> webcam;
    int pictures = 0;
    bool isGone = false;
    const auto open = [&] {
        const auto start = scheduler.now();
        webcam = devices.openCamera(one.front(), {});
        webcam->onPicture = [&](const media::Frame&) { ++pictures; };
        webcam->onState = [&](media::DeviceState state) { isGone = state == media::DeviceState::Gone; };
        EXPECT_LT(scheduler.now() - start, 5s);
    };
    ASSERT_EQ(devices.cameras(), one);
    open();
    desktop.pullOut();
    EXPECT_TRUE(waitFor([&] { return isGone; }));
    EXPECT_TRUE(devices.cameras().isEmpty());

    desktop.startSession();
    desktop.plugIn();
    ASSERT_TRUE(waitFor([&] { return devices.cameras() == one; })) << "it is back";
    open();
    EXPECT_TRUE(waitFor([&] { return pictures > 0; }));
}

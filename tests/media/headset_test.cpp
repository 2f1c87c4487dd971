#include "base/eventloopscheduler.h"
#include "media/devices/machinedevices.h"
#include "tests/rtmp/otherprograms.h"

#include <QAudioSource>
#include <QMediaDevices>
#include <QStandardPaths>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// A sound server whose loudspeaker plays a tone without end. Headsets are there when they are plugged in, and
// hear nothing.
class SoundServer
{
public:
    SoundServer() : m_program(u"pulseaudio"_s, arguments())
    {
        qputenv("PULSE_SERVER", "unix:" + socket().toUtf8());
        EXPECT_TRUE(waitFor([this] { return QFile::exists(socket()); }));
    }
    void plugIn(const QString& name)
    {
        control(
            {u"load-module"_s, u"module-null-source"_s, u"source_name="_s + name, u"description="_s + name});
    }
    void plugInLoudspeaker() { control({u"load-module"_s, u"module-null-sink"_s}); }
    void pullOut() { control({u"unload-module"_s, u"module-null-source"_s}); }
    void use(const QString& name) { control({u"set-default-source"_s, name}); }

private:
    QString socket() const { return m_folder.filePath(u"server"_s); }
    QStringList arguments() const
    {
        QStringList arguments{u"-n"_s, u"--daemonize=no"_s, u"--use-pid-file=no"_s, u"--exit-idle-time=-1"_s};
        for (const QString& module : {u"module-null-sink"_s, u"module-sine"_s,
                                      u"module-native-protocol-unix auth-anonymous=1 socket="_s + socket()})
            arguments << u"-L"_s << module;
        return arguments;
    }
    static void control(const QStringList& arguments)
    {
        EXPECT_EQ(QProcess::execute(u"pactl"_s, arguments), 0);
    }

    QTemporaryDir m_folder;
    OtherProgram m_program;
};

// Qt takes seconds to find another server, so there is one for all.
struct Headset : testing::Test
{
    static void SetUpTestSuite()
    {
        if (!QStandardPaths::findExecutable(u"pulseaudio"_s).isEmpty())
            server = std::make_unique<SoundServer>();
    }
    static void TearDownTestSuite() { server.reset(); }
    void SetUp() override
    {
        if (!server)
            GTEST_SKIP()
                << "only with PulseAudio, which scripts/test installs where nobody has a sound server";
    }

    static inline std::unique_ptr<SoundServer> server;
    EventLoopScheduler scheduler;
    media::MachineDevices devices{scheduler};
};

} // namespace

TEST_F(Headset, isTheOneThatTheDesktopUses)
{
    const QStringList names{u"Laptop"_s, u"Socket"_s, u"Headset"_s};
    for (const QString& name : names)
        server->plugIn(name);
    for (const QString& name : {names[2], names[0]}) {
        server->use(name);
        EXPECT_TRUE(waitFor([&] {
            const QStringList found = devices.microphones();
            return found.size() == names.size() && found.front() == name;
        })) << name.toStdString();
    }
    server->pullOut();
}

TEST_F(Headset, givesNothingOfTheLoudspeakerWhileItIsPulledOut)
{
    server->plugIn(u"Headset"_s);
    ASSERT_TRUE(waitFor([&] { return !devices.microphones().isEmpty(); }));
    const auto headset = devices.openMicrophone(devices.microphones().front());
    size_t heard = 0;
    bool isSilent = true;
    headset->onSamples = [&](std::span<const qint16> samples) {
        heard += samples.size();
        isSilent = isSilent && std::ranges::all_of(samples, [](qint16 sample) { return sample == 0; });
    };
    const QAudioDevice device = QMediaDevices::defaultAudioInput();
    QAudioSource other(device, device.preferredFormat()); // tells what the server gives to everybody
    QIODevice& sound = *other.start();
    ASSERT_TRUE(waitFor([&] { return heard > 0; }));

    server->pullOut();
    server->plugInLoudspeaker(); // and no microphone
    int loud = 0;
    ASSERT_TRUE(waitFor([&] {
        const QByteArray piece = sound.readAll();
        loud += piece.count('\0') < piece.size();
        return loud == 10;
    }));
    EXPECT_TRUE(devices.microphones().isEmpty());
    server->plugIn(u"Headset"_s);
    heard = 0;
    EXPECT_TRUE(waitFor([&] { return heard > 0; })) << "he is back";
    EXPECT_TRUE(isSilent);
}

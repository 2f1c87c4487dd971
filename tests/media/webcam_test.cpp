#include "base/eventloopscheduler.h"
#include "media/devices/machinedevices.h"
#include "tests/rtmp/otherprograms.h"

#include <QLibraryInfo>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// A desktop's PipeWire, from which Qt takes cameras on Debian 12, and a webcam that somebody plugs in and
// pulls out. Nothing else of the machine is touched. Until the webcam is let in it gives nothing, as one that
// another program has.
class Desktop
{
public:
    static bool isPossible()
    {
        const QString libraries = QLibraryInfo::path(QLibraryInfo::LibrariesPath);
        return QT_VERSION < QT_VERSION_CHECK(6, 5, 0) &&
               QFile::exists(libraries + u"/gstreamer-1.0/libgstpipewire.so"_s);
    }
    Desktop()
    {
        qputenv("PIPEWIRE_RUNTIME_DIR", m_folder.path().toUtf8());
        m_program.emplace(u"pipewire"_s, QStringList{});
        EXPECT_TRUE(waitFor([this] { return QFile::exists(m_folder.filePath(u"pipewire-0"_s)); }));
    }
    void plugIn()
    {
        const QString webcam = u"{ factory.name=videotestsrc library.name=videotestsrc/libspa-videotestsrc "
                               "media.class=Video/Source media.role=Camera node.name=webcam "
                               "node.description=Webcam object.linger=true }"_s;
        EXPECT_EQ(QProcess::execute(u"pw-cli"_s, {u"create-node"_s, u"spa-node-factory"_s, webcam}), 0);
    }
    void pullOut() { EXPECT_EQ(QProcess::execute(u"pw-cli"_s, {u"destroy"_s, u"webcam"_s}), 0); }
    void letIn() { QProcess::execute(u"pw-link"_s, {u"webcam:out_0"_s, u"media_webcam_test:in_0"_s}); }

private:
    QTemporaryDir m_folder;
    std::optional<OtherProgram> m_program;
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
    EXPECT_TRUE(waitFor([&] {
        desktop.letIn();
        return pictures > 0;
    }));
    webcam.reset();

    open();
    desktop.pullOut();
    EXPECT_TRUE(waitFor([&] { return isGone; }));
    EXPECT_TRUE(devices.cameras().isEmpty());
    desktop.plugIn();
    EXPECT_TRUE(waitFor([&] { return devices.cameras() == one; })) << "it is back";
}

/*
 * Turns lists of command line words into settings and checks which source wins. A temporary folder
 * with configuration files stands in for the machine, and environment variables steer the lookup
 * there, so a PreparedTablet has to exist before start() is called. Further cases cover the
 * command that opens invitation links, addresses without a scheme, the installed desktop entry,
 * and the alert on a machine that names no service.
 */
#include "app/startoptions.h"

#include "app/program.h"
#include "tests/support/fakeplatform.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

// A tablet that a school has prepared, and its user's folder.
struct PreparedTablet : QTemporaryDir
{
    PreparedTablet()
    {
        // The folders in this list rank from left to right: the school's webService hides the
        // maker's, while dpi=240, which only the maker names, still comes through. The user's
        // folder ranks above both, so ar beats en.
        qputenv("XDG_CONFIG_DIRS", (filePath("school") + ':' + filePath("maker")).toLocal8Bit());
        qputenv("XDG_CONFIG_HOME", filePath("user").toLocal8Bit());
        write("maker/classroom.conf", "webService=https://maker.example\ndpi=240\n");
        write("school/classroom.conf", "webService=https://school.example\nlanguage=en\n");
        write("user/classroom.conf", "language=ar\n");
        write("own", "mediaServer=own.example\n");
    }
    void write(const QString& name, const QByteArray& text) const
    {
        QDir(path()).mkpath(QFileInfo(name).path());
        QFile file(filePath(name));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(text);
    }
};

StartOptions start(const QStringList& options) { return StartOptions(QStringList{"classroom"} + options); }

} // namespace

TEST(StartOptions, findTheServiceInTheSettingsOfTheMachine)
{
    const PreparedTablet tablet;
    // A file given by --settings replaces all three prepared ones, but if it doesn't exist they
    // stay in force. With --practice they don't show through either, and of h:2 only the host h is
    // kept.
    const struct
    {
        QStringList options;
        QString webService, mediaServer, language, dpi;
    } rows[] = {
        {{}, "https://school.example", "", "ar", "240"},
        {{"--set", "dpi=160"}, "https://school.example", "", "ar", "160"},
        {{"--settings", tablet.filePath("own")}, "", "own.example", "", ""},
        {{"--settings", tablet.filePath("gone")}, "https://school.example", "", "ar", "240"},
        {{"--practice", "http://h:1", "--media", "h:2"}, "http://h:1", "h", "", ""},
    };
    for (const auto& row : rows) {
        const Settings settings = start(row.options).settings();
        const QString options = row.options.join(' ');
        EXPECT_EQ(settings.text("webService"), row.webService) << options.toStdString();
        EXPECT_EQ(settings.text("mediaServer"), row.mediaServer) << options.toStdString();
        EXPECT_EQ(settings.text("language"), row.language) << options.toStdString();
        EXPECT_EQ(settings.text("dpi"), row.dpi) << options.toStdString();
    }
}

TEST(StartOptions, openInvitationsFromWhateverFolder)
{
    const PreparedTablet tablet;
    const QString before = QDir::currentPath();
    QDir::setCurrent(tablet.path());
    const StartOptions options = start({"--settings=own", "--store", "data", "--window", "--set=dpi=160"});
    // Relative paths come back absolute, since a link may be opened from another folder. The
    // expected ones start from currentPath() and not from tablet.path(), as the system may have
    // resolved symbolic links in it.
    EXPECT_EQ(options.linkHandler({}).command.mid(1),
              (QStringList{"--store=" + QDir::currentPath() + "/data", "--window",
                           "--settings=" + QDir::currentPath() + "/own", "--set=dpi=160"}));
    // A home may be copied; what lies in it by itself isn't named.
    EXPECT_EQ(start({"--window"}).linkHandler({}).command.mid(1), QStringList{"--window"});
    QDir::setCurrent(before);
}

TEST(StartOptions, nameWhatIsNoAddressOfTheWeb)
{
    const Settings settings = start({"--set=webService=class.example.org", "--set=appStore=x",
                                     "--set=dpi=160", "--set=pollApi=https://polls.example"})
                                  .settings();
    EXPECT_EQ(settings.noAddresses(), QStringList{"webService=class.example.org"});
}

TEST(StartOptions, areNotNeededForInvitationsToAnInstalledProgram)
{
    FakePlatform tablet;
    Program program(tablet.platform);
    QFile entry(INSTALLED_ENTRY);
    ASSERT_TRUE(entry.open(QIODevice::ReadOnly));
    EXPECT_TRUE(entry.readAll().contains("\nMimeType=x-scheme-handler/" +
                                         program.application().schemes().join(';').toLatin1() + ";\n"));
}

TEST(StartOptions, withoutAServiceAreMissedAloud)
{
    const struct
    {
        const char* setting;
        bool isTold;
    } rows[] = {{"dpi", true}, {"webService", false}, {"restApi", false}};
    for (const auto& row : rows) {
        FakePlatform tablet;
        // An address under dpi doesn't count as a service, so the alert opens. Either webService
        // or restApi is enough by itself to keep it shut.
        tablet.settings.set(row.setting, "https://class.example.org");
        Program program(tablet.platform);
        program.start();
        EXPECT_EQ(program.alert()->isOpen(), row.isTold) << row.setting;
    }
}

/*
 * Follows log lines from VCLogger to where they end up. The fixture is itself the LogSource that
 * the logger asks for user, time and text output, and it holds a connection to a fake server.
 * Lines go to a shared object once openLog() has been called, or through writetxtLogs() when text
 * logs are on; written() reads the shared object back from the server's side.
 */
#include "shell/globalinfo.h"
#include "shell/vclogger.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

struct Logger : testing::Test, LogSource
{
    Logger()
    {
        connection->connect(QString(), {});
        outside.media.connections.back()->accept();
        state.FMSConnection = connection.get();
        state.staticId = 5;
        state.logMark = u"f00d"_s;
        state.UserID = 205;
        state.UserName = u"Ann"_s;
        state.UserGroupID = u"-1"_s;
    }
    const GlobalInfo& info() const override { return state; }
    double timeElapsedInSeconds() const override { return 100000; }
    QString currentServerTime() const override { return u"10:00"_s; }
    void writetxtLogs(const QString& entry) override { texts.append(entry); }

    void openLog() { log.openLog(connection->sharedObject(u"rec_500"_s)); }
    QStringList written()
    {
        // The first second lets the lines reach the server, the one after opening lets its copy
        // reach the reader.
        outside.time.advance(1s);
        const auto log = outside.media.objects.open(u"rec_500"_s);
        outside.time.advance(1s);
        QStringList entries;
        for (const QString& slot : log->slotNames())
            entries.append(slot + u' ' + log->value(slot).toText());
        return entries;
    }

    FakePlatform outside;
    GlobalInfo state{outside.time, outside.settings};
    std::unique_ptr<rtmp::Connection> connection = outside.platform.connections();
    VCLogger log{outside.time, *this};
    QStringList texts;
};

} // namespace

TEST_F(Logger, keepsEveryLineOfTheSameMillisecond)
{
    openLog();
    // The slot is named after the user and the millisecond. The second line would overwrite the
    // first at 700, so it takes 701.
    outside.time.advance(700ms);
    log.writeInfo(u"udd²8012²|removeParticipant|3|"_s, true);
    log.writeInfo(u"udd²8013²|addParticipant|4|"_s, true);
    const QStringList entries = written();
    ASSERT_EQ(entries.size(), 2);
    EXPECT_EQ(entries[0],
              u"logs_205_700 ²f00d²205²Ann²p²-1::::²false²udd²8012²|removeParticipant|3|²100000²10:00²"_s);
    EXPECT_TRUE(entries[1].startsWith(u"logs_205_701 "_s));
}

TEST_F(Logger, keepsItsFieldsApartWhateverPeopleAreCalled)
{
    openLog();
    // The sign that separates the fields becomes a plain 2 within a name, so "m²" is written as
    // "m2".
    state.UserName = u"m²"_s;
    state.UserGroupName = u"Group 2²"_s;
    log.writeInfo(u"udd²8012²"_s, true);
    EXPECT_TRUE(
        written().value(0).endsWith(u" ²f00d²205²m2²p²-1::Group 22::²false²udd²8012²²100000²10:00²"_s));
}

TEST_F(Logger, keepsTheLinesOfAJoinUntilItIsOpen)
{
    // Makes the logger keep lines until openLog(); without this call they are dropped, as the last
    // test shows.
    log.expectLog();
    log.writeInfo(u"udd²3400²"_s, true);
    EXPECT_TRUE(written().isEmpty());
    openLog();
    EXPECT_TRUE(written().value(0).contains(u"²udd²3400²"_s));
}

TEST_F(Logger, goesOverTheConnectionWhenTextLogsAreOn)
{
    openLog();
    state.setTxtLogs(true);
    log.writeInfo(u"udd²3202²"_s, true);
    // Text logs carry the static id 5 where the shared log has the mark f00d, and the line does
    // not go to both.
    EXPECT_EQ(texts, QStringList{u"²5²205²Ann²p²-1::::²false²udd²3202²²100000²10:00²"_s});
    EXPECT_TRUE(written().isEmpty());
}

TEST_F(Logger, dropsWhatIsNotImportantOrCannotBeSent)
{
    log.writeInfo(u"udd²1²"_s, true); // before the join there is no log
    openLog();
    // The first flag is false, and the two that follow do not save the line.
    log.writeInfo(u"udd²2²"_s, false, true, true);
    // With the connection gone neither way takes a line, so turning on text logs changes nothing.
    outside.media.connections.back()->drop();
    log.writeInfo(u"udd²3²"_s, true);
    state.setTxtLogs(true);
    log.writeInfo(u"udd²4²"_s, true);
    EXPECT_TRUE(texts.isEmpty());
    EXPECT_TRUE(written().isEmpty());
}

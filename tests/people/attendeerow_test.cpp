/*
 * Checks how the record of one participant becomes a row of the attendee list. Each case is a
 * short string of changes to the same basic record; entryOf applies them, AttendeeRow::read turns
 * the result into pictures and flags for a given viewer, and describe makes each control icon a
 * string to compare. Adding a case means adding a line to a table.
 */
#include "people/list/attendeerow.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace people;
using namespace Qt::StringLiterals;

namespace {

const Viewer presenter{true, u"linux"_s}, attendee{false, u"linux"_s};

// Ben has both devices and no control. "field=value" changes him; a leading "!" is about his entry.
Record entryOf(const QString& changes)
{
    Record user{{u"userName"_s, "Ben"},      {u"userType"_s, "a"},        {u"userVideo"_s, "false"},
                {u"userAudio"_s, "false"},   {u"userWriting"_s, "false"}, {u"videoStatus"_s, ""},
                {u"audioStatus"_s, ""},      {u"userVideoDevice"_s, "c"}, {u"userAudioDevice"_s, "m"},
                {u"userSettings"_s, "allow"}};
    Record entry{{u"userInfo"_s, user}};
    for (const QString& change : changes.split(u' ', Qt::SkipEmptyParts)) {
        const bool isAboutEntry = change.startsWith(u'!');
        Record& changed = isAboutEntry ? entry : user;
        // The flag counts as 0 or 1 in mid, so just the "!" is cut off: "!isNotResponding=1" sets
        // isNotResponding to 1 in the entry. The value is everything after the first "=", so
        // "userAudioDevice=" sets an empty one.
        changed.set(change.section(u'=', 0, 0).mid(isAboutEntry), change.section(u'=', 1));
    }
    return entry;
}

QString describe(const ControlIcon& icon)
{
    // Take or give appears only if the icon takes taps. A bare "NoVideoCtrl" therefore claims that
    // nothing can be tapped.
    return icon.picture + (icon.isBusy ? u" busy"_s : QString()) +
           (!icon.takesTaps ? QString()
            : icon.isHeld   ? u" take"_s
                            : u" give"_s);
}

} // namespace

TEST(AttendeeRow, showsWhoItIsOrWhatMattersMore)
{
    const struct
    {
        // Several states can hold at once, and one picture wins: blocked beats away, and away
        // beats a raised hand. Attendees aren't shown who is away or who leads a group.
        // "Android_Linux" counts as Android although it contains Linux.
        const char *changes, *forPresenters, *forAttendees;
    } rows[] = {
        {"", "UserAttendee", "UserAttendee"},
        {"userType=p", "UserPresenter", "UserPresenter"},
        {"OS=Android_12", "userIpad", "userIpad"},
        {"OS=Android_Linux userType=p", "presenterIpad", "presenterIpad"},
        {"OS=Linux", "attendeeDesktop", "attendeeDesktop"},
        {"OS=Linux groupUserType=gl", "AttendeeLeadDesktop", "attendeeDesktop"},
        {"userRaisehand=1", "raiseHandIcon", "raiseHandIcon"},
        {"userRaisehand=1 !isNotResponding=1", "awayIcon", "raiseHandIcon"},
        {"userRaisehand=1 !isNotResponding=1 userBlocked=blocked", "BlockAttendee", "BlockAttendee"},
        {"userBlocked=blocked groupUserType=gl", "AttendeeLeadBlocked", "BlockAttendee"},
        {"userBlocked=blocked OS=android", "userIpadBlocked", "BlockAttendee"},
        {"userBlocked=unblock", "UserAttendee", "UserAttendee"},
    };
    for (const auto& row : rows) {
        const Record entry = entryOf(QString::fromLatin1(row.changes));
        EXPECT_EQ(AttendeeRow::read(entry, presenter).picture, row.forPresenters) << row.changes;
        EXPECT_EQ(AttendeeRow::read(entry, attendee).picture, row.forAttendees) << row.changes;
        // A raised hand that is hidden behind the away or the blocked icon isn't reported either.
        EXPECT_EQ(AttendeeRow::read(entry, presenter).hasRaisedHand,
                  row.forPresenters == std::string_view("raiseHandIcon"));
    }
}

TEST(AttendeeRow, offersWhatCanBeGivenOrTaken)
{
    const struct
    {
        // The controls depend on each other. While video is held, the audio icon takes no taps,
        // and one control that is waiting stops the taps on all three. A device is missing both as
        // "none" and as an empty value, which leaves writing open.
        const char *changes, *video, *audio, *writing;
    } rows[] = {
        {"", "NoVideoCtrl give", "NoAudioCtrl give", "NoWritingCtrl give"},
        {"userType=p", "VideoNotInstalled", "AudioNotInstalled", "WritingCtrlBlocked"},
        {"userBlocked=blocked", "VideoNotInstalled", "AudioNotInstalled", "WritingCtrlBlocked"},
        {"userVideoDevice=none userAudioDevice=", "VideoNotInstalled", "AudioNotInstalled",
         "NoWritingCtrl give"},
        {"userVideo=true userAudio=true videoStatus=videoStarted audioStatus=audioUnMuted userWriting=true",
         "WithVideo take", "WithAudio", "WithWritingCtrl take"},
        {"userVideo=true userAudio=true videoStatus=videoStopped audioStatus=audioMuted", "VideoStopd take",
         "AudioStopd", "NoWritingCtrl give"},
        {"userAudio=true audioStatus=audioMuted", "NoVideoCtrl give", "AudioStopd take",
         "NoWritingCtrl give"},
        {"userVideo=true videoStatus=odd", "VideoStopd", "NoAudioCtrl", "NoWritingCtrl give"},
        {"userAudio=true audioStatus=audioUnMuted userSettings=deny", "NoVideoCtrl give", "AudioDenyIcon",
         "NoWritingCtrl give"},
        {"userVideo=waiting userAudio=waiting", "NoVideoCtrl busy", "NoAudioCtrl busy", "NoWritingCtrl"},
        {"userWriting=waiting", "NoVideoCtrl", "NoAudioCtrl", "NoWritingCtrl busy"},
    };
    for (const auto& row : rows) {
        const AttendeeRow shown = AttendeeRow::read(entryOf(QString::fromLatin1(row.changes)), presenter);
        EXPECT_EQ(describe(shown.video), row.video) << row.changes;
        EXPECT_EQ(describe(shown.audio), row.audio) << row.changes;
        EXPECT_EQ(describe(shown.writing), row.writing) << row.changes;
    }
}

/*
 * Turns the record of a participant into what the list shows of him: a picture and, for a viewer
 * who hands controls over, three control icons. read() serves the rows of the list, readOwn() the
 * user's own entry. Nothing is kept between calls, so a row has to be read again after its record
 * has changed.
 */
#include "people/list/attendeerow.h"

#include "session/controlrecord.h"
#include "session/participants.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

// The tables below fill this by position: two swapped names would compile and show the wrong
// picture.
struct Pictures
{
    QString presenter, lead, attendee, blocked, blockedLead;
};

const Pictures& picturesOf(Device device)
{
    static const Pictures tablet{u"presenterIpad"_s, u"userIpad"_s, u"userIpad"_s, u"userIpadBlocked"_s,
                                 u"userIpadBlocked"_s};
    static const Pictures desktop{u"presenterDesktop"_s, u"AttendeeLeadDesktop"_s, u"attendeeDesktop"_s,
                                  u"BlockedAttendeeDesktop"_s, u"AttendeeLeadBlockedDesktop"_s};
    static const Pictures browser{u"UserPresenter"_s, u"UserAttendee"_s, u"UserAttendee"_s,
                                  u"BlockAttendee"_s, u"AttendeeLeadBlocked"_s};
    return device == Device::Tablet ? tablet : device == Device::DesktopApp ? desktop : browser;
}

bool isUp(const Record& user) { return user.text(u"userRaisehand") == "1"_L1; }

// The first that holds decides.
QString pictureFor(const Record& entry, const Record& user, const Viewer& viewer)
{
    const Pictures& device = picturesOf(deviceOf(user, viewer.desktopApp));
    if (isBlocked(user) && !viewer.handsOver)
        return u"BlockAttendee"_s;
    if (isBlocked(user))
        return leadsGroup(user) ? device.blockedLead : device.blocked;
    // Comes before the raised hand: when both hold, who hands controls over sees the away picture,
    // the others the hand.
    if (viewer.handsOver && entry.text(u"isNotResponding") == "1"_L1)
        return u"awayIcon"_s;
    if (isUp(user))
        return u"raiseHandIcon"_s;
    if (isPresenter(user))
        return device.presenter;
    return viewer.handsOver && leadsGroup(user) ? device.lead : device.attendee;
}

bool exists(const Record& user, QStringView device)
{
    const QString name = user.text(device);
    return !name.isEmpty() && name != "none"_L1;
}

// The pictures of one medium stand in the order in which mediaIcon() considers them; "none" is for
// a control that isn't held.
struct MediaControl
{
    Medium medium;
    QStringView device;
    const char *missing, *denied, *none, *on, *off;
};
constexpr MediaControl camera{Medium::Picture, u"userVideoDevice", "VideoNotInstalled", "VideoDenyIcon",
                              "NoVideoCtrl",   "WithVideo",        "VideoStopd"};
constexpr MediaControl microphone{Medium::Voice, u"userAudioDevice", "AudioNotInstalled", "AudioDenyIcon",
                                  "NoAudioCtrl", "WithAudio",        "AudioStopd"};

ControlIcon mediaIcon(const Record& user, const MediaControl& control)
{
    const auto fixed = [](const char* picture) { return ControlIcon{QString::fromLatin1(picture)}; };
    const auto right = ControlRecord::rightOf(user, control.medium);
    const ControlRecord told = ControlRecord::ofUser(user);
    // Comes first because it holds whatever the rights are: a presenter gets "VideoNotInstalled"
    // even with a camera.
    if (isPresenter(user) || isBlocked(user) || !exists(user, control.device))
        return fixed(control.missing);
    if (user.text(u"userSettings") == "deny"_L1 && right == ControlRecord::Held)
        return fixed(control.denied);
    if (right == ControlRecord::Changing)
        return {QString::fromLatin1(control.none), false, true};
    // A held right without a state text is shown as not held, so a tap gives the control instead
    // of taking it back.
    if (right == ControlRecord::NotHeld || told.stateText(control.medium).isEmpty())
        return {QString::fromLatin1(control.none), false, false, true};
    // A held camera that sends shows "WithVideo", otherwise "VideoStopd". Where the state is
    // Never, the icon takes no taps.
    return {QString::fromLatin1(told.sends(control.medium) ? control.on : control.off), true, false,
            told.state(control.medium) != ControlRecord::Never};
}

// No device or state is asked for here: once presenters and blocked users are ruled out, the right
// alone decides.
ControlIcon writingIcon(const Record& user)
{
    if (isPresenter(user) || isBlocked(user))
        return {u"WritingCtrlBlocked"_s};
    const auto right = ControlRecord::rightOf(user, Medium::Writing);
    if (right == ControlRecord::Changing)
        return {u"NoWritingCtrl"_s, false, true};
    const bool isHeld = right == ControlRecord::Held;
    return {isHeld ? u"WithWritingCtrl"_s : u"NoWritingCtrl"_s, isHeld, false, true};
}

} // namespace

AttendeeRow AttendeeRow::read(const Record& entry, const Viewer& viewer)
{
    const Record user = entry.record(u"userInfo");
    // The people:: is needed, as the plain name would find the member isPresenter here.
    AttendeeRow row{.name = user.text(u"userName"),
                    .picture = pictureFor(entry, user, viewer),
                    .isPresenter = people::isPresenter(user),
                    .isSelectable = !isBlocked(user),
                    .isSelected = entry.flag(u"isSelected")};
    if (!viewer.handsOver)
        return row;
    // Taken from the picture, so it follows the same precedence: a blocked or away user with a
    // raised hand gets false.
    row.hasRaisedHand = row.picture == "raiseHandIcon"_L1;
    // The icons are worked out one by one first; the two rules below then just take taps away.
    // While the microphone changes, camera and writing keep their pictures but can't be tapped.
    row.video = mediaIcon(user, camera);
    row.audio = mediaIcon(user, microphone);
    row.writing = writingIcon(user);
    // A camera comes with its sound.
    if (ControlRecord::rightOf(user, Medium::Picture) == ControlRecord::Held &&
        !user.text(u"userVideoDevice").isEmpty())
        row.audio.takesTaps = false;
    // One change at a time.
    if (row.video.isBusy || row.audio.isBusy || row.writing.isBusy)
        row.video.takesTaps = row.audio.takesTaps = row.writing.takesTaps = false;
    return row;
}

AttendeeRow AttendeeRow::readOwn(const Record& user, const Viewer& viewer)
{
    const Device device = deviceOf(user, viewer.desktopApp);
    AttendeeRow row{.name = user.text(u"userName"), .isPresenter = people::isPresenter(user)};
    // The browser table has the attendee's picture for a leader too, so "userLead" is named here.
    row.picture = isBlocked(user)                                 ? u"BlockAttendee"_s
                  : row.isPresenter                               ? picturesOf(device).presenter
                  : leadsGroup(user) && device == Device::Browser ? u"userLead"_s
                  : leadsGroup(user)                              ? picturesOf(device).lead
                                                                  : picturesOf(device).attendee;
    return row;
}

Device deviceOf(const Record& user, const QString& desktopApp)
{
    if (isOnTablet(user))
        return Device::Tablet;
    // Any text contains the empty one, so without the first check an empty desktopApp would match
    // everybody who isn't on a tablet. With "abc", an OS of "My ABC 2" matches.
    const bool isDesktop =
        !desktopApp.isEmpty() && user.text(u"OS").contains(desktopApp, Qt::CaseInsensitive);
    return isDesktop ? Device::DesktopApp : Device::Browser;
}

bool isPresenter(const Record& user) { return user.text(u"userType") == "p"_L1; }
bool leadsGroup(const Record& user) { return user.text(u"groupUserType") == "gl"_L1; }
bool hasMicrophone(const Record& user) { return exists(user, u"userAudioDevice"); }

} // namespace people

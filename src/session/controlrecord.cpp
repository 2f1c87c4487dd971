/*
 * Translates between the three media and the text fields of the records that travel through the
 * class. One table of words for each medium drives the methods, which loop over the media and pass
 * over words that a medium lacks. The first part works on a record's own copy of the fields. The
 * second part reads and changes a user's entry on the list, where the rights have other names;
 * ofUser() and noteRights() carry them from one form to the other.
 */
#include "session/controlrecord.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// A null word means that the medium has no such field. Writing has neither a state nor a switch,
// so test status and switched before using them as field names.
struct Words
{
    const char16_t* type;
    const char16_t* held;    // in a user's record on the list
    const char16_t* control; // in a control record
    const char16_t* status;  // in both, and in the record of a stream; none: it is only allowed or not
    const char16_t *on, *off;
    const char16_t* switched;
};
constexpr Medium all[] = {Medium::Voice, Medium::Picture, Medium::Writing};

const Words& words(Medium medium)
{
    static constexpr Words voice{u"audio",        u"userAudio",  u"audioControl",    u"audioStatus",
                                 u"audioUnMuted", u"audioMuted", u"isAudioStatusSet"};
    static constexpr Words picture{u"video",        u"userVideo",    u"videoControl",    u"videoStatus",
                                   u"videoStarted", u"videoStopped", u"isVideoStatusSet"};
    static constexpr Words writing{u"writing", u"userWriting", u"writingControl", nullptr, nullptr,
                                   nullptr,    nullptr};
    // Whatever is neither voice nor picture gets the words of writing, so a new medium needs its
    // own branch here as well as its place in the list above.
    return medium == Medium::Voice ? voice : medium == Medium::Picture ? picture : writing;
}

// A null word becomes an empty text, which turn() uses to write Never.
QString text(const char16_t* word) { return word ? QString::fromUtf16(word) : QString(); }
QString flag(bool on) { return on ? u"true"_s : u"false"_s; }

} // namespace

ControlRecord& ControlRecord::operator=(const ControlRecord& other)
{
    // Copies the fields, so that a later change to one record doesn't show in the other.
    m_fields = other.m_fields.copy();
    return *this;
}

ControlRecord ControlRecord::ofUser(const Record& user)
{
    ControlRecord record(user);
    // Copied as told, not turned into true or false: "waiting" in userAudio is "waiting" in
    // audioControl, too. The fields of the list stay in the record beside the new ones.
    for (const Medium medium : all)
        record.m_fields.set(words(medium).control, user.value(words(medium).held));
    return record;
}

ControlRecord ControlRecord::atJoin(const Record& ownUser, const Devices& devices)
{
    const ControlRecord told = ofUser(ownUser);
    // Starts empty, unlike the result of ofUser(), so that only the fields chosen here go into the
    // record.
    ControlRecord record;
    const auto keep = [&](QStringView field) { record.m_fields.set(field, told.m_fields.value(field)); };
    for (const auto field : {u"userName", u"userID", u"userType"})
        keep(field);
    record.m_fields.set(u"userSettings", "allow");
    for (const Medium medium : all)
        keep(words(medium).control);
    for (const Medium medium : all) {
        if (words(medium).status)
            keep(words(medium).status);
    }
    record.setGroupOf(ownUser);
    for (const Medium medium : all) {
        // Null until setSwitched() writes true or false: the user has touched neither switch yet.
        if (words(medium).switched)
            record.m_fields.set(words(medium).switched, nullptr);
    }
    record.setDevices(devices);
    return record;
}

std::span<const Medium> ControlRecord::media() { return all; }

// A picture comes and goes with its sound.
std::span<const Medium> ControlRecord::with(Medium medium)
{
    // It doesn't work the other way round: Voice gives only itself, so the sound can be taken and
    // the picture stays. Both spans point into static arrays and remain valid after the call.
    static constexpr Medium seen[] = {Medium::Picture, Medium::Voice};
    return medium == Medium::Picture ? std::span<const Medium>(seen)
                                     : std::span(std::ranges::find(all, medium), 1);
}

std::optional<Medium> ControlRecord::mediumOf(const QString& type)
{
    const auto found =
        std::ranges::find_if(all, [&](Medium medium) { return type == text(words(medium).type); });
    // An empty or unknown type gives no medium, so isAbout() is then false for all three.
    return found == std::end(all) ? std::nullopt : std::optional(*found);
}

ControlRecord::State ControlRecord::stateOf(Medium medium, const QString& told)
{
    // Has to come first: writing has null words, which become empty texts, and an empty state
    // would otherwise equal the word for On.
    if (told.isEmpty())
        return Never;
    return told == text(words(medium).on) ? On : told == text(words(medium).off) ? Off : Never;
}

bool ControlRecord::may(Medium medium) const { return m_fields.flag(words(medium).control); }
ControlRecord::State ControlRecord::state(Medium medium) const { return stateOf(medium, stateText(medium)); }
QString ControlRecord::stateText(Medium medium) const
{
    return words(medium).status ? m_fields.text(words(medium).status) : QString();
}
bool ControlRecord::tellsState(Medium medium) const
{
    // state() answers Never for an unknown text as well, so this looks at the field itself.
    return words(medium).status && !m_fields.value(words(medium).status).isNothing();
}

QString ControlRecord::type() const { return m_fields.text(u"controlType"); }
bool ControlRecord::isGift() const { return m_fields.flag(u"isTransferControl"); }
std::optional<Medium> ControlRecord::switched() const
{
    const auto isSwitched = [this](Medium medium) {
        return words(medium).switched && m_fields.flag(words(medium).switched);
    };
    // The camera has the last word: it starts with sound.
    return isSwitched(Medium::Picture) ? std::optional(Medium::Picture)
           : isSwitched(Medium::Voice) ? std::optional(Medium::Voice)
                                       : std::nullopt;
}
bool ControlRecord::goesToPeers() const { return m_fields.flag(u"p2pStatus"); }
std::optional<bool> ControlRecord::hasPadViewers() const
{
    // Not told is kept apart from false, and the caller has to handle both.
    const Value& told = m_fields.value(u"isIPadUserExist");
    return told.isNothing() ? std::nullopt : std::optional(told.toFlag());
}

void ControlRecord::setMay(Medium medium, bool may) { m_fields.set(words(medium).control, flag(may)); }

void ControlRecord::turn(Medium medium, State state)
{
    if (words(medium).status)
        m_fields.set(words(medium).status, text(state == On    ? words(medium).on
                                                : state == Off ? words(medium).off
                                                               : nullptr));
}

void ControlRecord::setAbout(Medium medium) { m_fields.set(u"controlType", text(words(medium).type)); }

void ControlRecord::ask() { m_fields.set(u"isTransferControl", "true"); }
void ControlRecord::ask(Medium medium)
{
    setAbout(medium);
    ask();
}

void ControlRecord::setSwitched(std::optional<Medium> medium)
{
    for (const Medium each : all) {
        // Without a medium the comparison fails for each, which clears both marks. With Picture,
        // isVideoStatusSet becomes true and isAudioStatusSet false.
        if (words(each).switched)
            m_fields.set(words(each).switched, each == medium);
    }
}

void ControlRecord::setGoesToPeers(bool on) { m_fields.set(u"p2pStatus", flag(on)); }
void ControlRecord::setPadViewers(bool exist) { m_fields.set(u"isIPadUserExist", flag(exist)); }

void ControlRecord::setGroupOf(const Record& user)
{
    for (const auto field : {u"groupID", u"groupName", u"groupUserType"})
        m_fields.set(field, user.value(field));
}

void ControlRecord::setDevices(const Devices& devices)
{
    m_fields.set(u"videoDeviceIndex", devices.camera);
    m_fields.set(u"audioDeviceIndex", devices.microphone);
    m_fields.set(u"videoDeviceName", devices.cameraName);
    m_fields.set(u"audioDeviceName", devices.microphoneName);
}

void ControlRecord::takeStatus(const ControlRecord& own)
{
    m_fields.set(u"controlType", own.type());
    for (const Medium medium : all) {
        if (!words(medium).status)
            continue; // the server says it
        // A right that the own record doesn't mention is written as "false" rather than left as it
        // was.
        m_fields.set(words(medium).control, own.m_fields.text(words(medium).control, flag(false)));
        m_fields.set(words(medium).status, own.stateText(medium));
    }
}

// The list
// ----------------------------------------------------------------------------------------------------

ControlRecord::Right ControlRecord::rightOf(const Record& user, Medium medium)
{
    const QString held = user.text(words(medium).held);
    // Any other text counts as not held.
    return held == "waiting"_L1 ? Changing : held == "true"_L1 ? Held : NotHeld;
}

// The record is passed by value but refers to the same fields, so the entry on the list changes.
// The same goes for the methods below that take a user.
void ControlRecord::noteRight(Record user, Medium medium, Right right)
{
    user.set(words(medium).held, right == Changing ? "waiting" : right == Held ? "true" : "false");
}

void ControlRecord::noteRights(Record user) const
{
    // Overwrites "waiting" as well, which ends a change that was still open.
    for (const Medium medium : all)
        user.set(words(medium).held, m_fields.value(words(medium).control));
}

void ControlRecord::noteState(Record user, Medium medium) const
{
    if (words(medium).status)
        user.set(words(medium).status, m_fields.value(words(medium).status));
}

QStringList ControlRecord::userFields()
{
    QStringList fields;
    for (const Medium medium : all) {
        fields.append(text(words(medium).held));
        if (words(medium).status)
            fields.append(text(words(medium).status));
    }
    return fields;
}

// Example: a picture is given to somebody without a microphone. Both audioControl and videoControl
// become "true", videoStatus becomes "videoStarted", audioStatus is emptied, and writingControl
// repeats what userWriting says.
void ControlRecord::request(Record user, const Handover& handover)
{
    user.set(u"presenterID", handover.presenter);
    user.set(u"controlType", text(words(handover.medium).type));
    user.set(u"isTransferControl", flag(handover.gives));
    // The request names the one who is to get or lose something, not the presenter who sends it.
    user.set(u"clientID", user.value(u"userID"));
    const bool isWriting = handover.medium == Medium::Writing;
    for (const Medium medium : all) {
        const Words& its = words(medium);
        // For a picture this is true of the voice, too.
        const bool isMeant = std::ranges::count(with(handover.medium), medium) > 0;
        // Voice and picture are settled together: giving the voice alone sets videoControl to
        // "false". Writing is independent of them, so a request about either side repeats the
        // rights held on the other.
        if (isMeant || (!isWriting && its.status))
            user.set(its.control, flag(isMeant && handover.gives));
        else
            user.set(its.control, user.value(its.held));
        // A request about writing leaves the states of microphone and camera as they are in the
        // entry.
        if (isWriting || !its.status)
            continue;
        // Taking something back empties the state instead of writing the word for Off, so it reads
        // as Never.
        const bool runs = isMeant && handover.gives && (medium != Medium::Voice || handover.hasMicrophone);
        user.set(its.status, runs ? text(its.on) : QString());
    }
}

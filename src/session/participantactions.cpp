/*
 * Applies a named event to the entry of one participant. updateParticipantControls() looks up the
 * entry and the effect for the action, packs the entry, its user record, the media concerned and
 * the data into a Happening, and runs the effect on it. Effects edit the records in place and
 * announce nothing themselves; Participants::changed() does so once, after the last edit.
 */
#include "session/participantactions.h"

#include "session/participants.h"

using namespace Qt::StringLiterals;

namespace {

struct Happening
{
    Record entry;
    Record user;                   // of the entry
    std::span<const Medium> meant; // what it is about
    Value data;
    // Initialised from data, so data must stay declared above it. updateParticipantControls()
    // gives values for the four members before it only.
    ControlRecord control = data.toRecord(); // where data is one

    void responds() { entry.set(u"isNotResponding", "0"); }
    void setRight(ControlRecord::Right right) const
    {
        for (const Medium medium : meant)
            ControlRecord::noteRight(user, medium, right);
    }
    void takeStates(std::span<const Medium> media = ControlRecord::media()) const
    {
        for (const Medium medium : media)
            control.noteState(user, medium);
    }
};

void started(Happening& now)
{
    now.setRight(ControlRecord::Changing);
    now.entry.set(u"isSelected", false);
}

void transferred(Happening& now)
{
    // The rights named in the data are noted first, so that Held, set next, wins for the media
    // this transfer is about.
    now.control.noteRights(now.user);
    now.setRight(ControlRecord::Held);
    now.takeStates(now.meant);
    now.responds();
}

void takenBack(Happening& now)
{
    now.setRight(ControlRecord::NotHeld);
    now.responds();
}

void updated(Happening& now)
{
    now.takeStates();
    now.responds();
}

void denied(Happening& now)
{
    now.control.noteRights(now.user);
    updated(now);
}

void blocked(Happening& now)
{
    now.user.set(u"userBlocked", now.data);
    for (const Medium medium : ControlRecord::media())
        ControlRecord::noteRight(now.user, medium, ControlRecord::NotHeld);
    now.entry.set(u"isSelected", false);
    now.responds();
}

void regrouped(Happening& now)
{
    const Record told = now.data.toRecord();
    for (const auto field : {u"groupID", u"groupName", u"groupUserType"})
        now.user.set(field, told.value(field));
    ControlRecord::ofUser(told).noteRights(now.user);
    now.takeStates();
}

// For an action that is not listed, value() gives a null pointer, and updateParticipantControls()
// then leaves the participant as he is.
const QHash<QString, void (*)(Happening&)> effects{
    {u"tr"_s, started},
    {u"tk"_s, started},
    {u"trComp"_s, transferred},
    {u"tkComp"_s, takenBack},
    {u"update"_s, updated},
    {u"attDeny"_s, denied},
    {u"noRespTen"_s, [](Happening& now) { now.entry.set(u"isNotResponding", "1"); }},
    {u"blk"_s, blocked},
    {u"raiseHand"_s, [](Happening& now) { now.user.set(u"userRaisehand", now.data); }},
    {u"grpChange"_s, regrouped},
    {u"p2p"_s, [](Happening& now) { now.entry.set(u"p2pStatus", now.data); }}};

} // namespace

void ParticipantActions::updateParticipantControls(const Value& userId, const QString& action,
                                                   const QString& controlType, const QString& userSettings,
                                                   const Value& data)
{
    const auto entry = m_participants.find(userId);
    const auto effect = effects.value(action);
    if (!entry || !effect)
        return;
    // A controlType without a medium leaves `meant` empty: setRight() then changes nothing, while
    // takeStates() without arguments still goes through all media.
    const auto medium = ControlRecord::mediumOf(controlType);
    Happening now{*entry, entry->record(u"userInfo"),
                  medium ? ControlRecord::with(*medium) : std::span<const Medium>(), data};
    effect(now);
    // Empty settings mean no news, so the user record keeps those it has.
    if (!userSettings.isEmpty())
        now.user.set(u"userSettings", userSettings);
    m_participants.changed(*entry);
}

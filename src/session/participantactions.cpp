#include "session/participantactions.h"

#include "session/participants.h"

using namespace Qt::StringLiterals;

namespace {

struct Happening
{
    Record entry;
    Record user; // of the entry
    QString controlType;
    Value data;
    Record control = data.toRecord(); // the control record, where data is one

    void take(QStringView field, QStringView from) { user.set(field, control.value(from)); }
    void take(std::initializer_list<QStringView> fields)
    {
        for (const auto field : fields)
            take(field, field);
    }
    void responds() { entry.set(u"isNotResponding", "0"); }
    // A video comes with its sound.
    void setControl(const char* state)
    {
        if (controlType == "writing"_L1)
            user.set(u"userWriting", state);
        if (controlType == "video"_L1)
            user.set(u"userVideo", state);
        if (controlType == "video"_L1 || controlType == "audio"_L1)
            user.set(u"userAudio", state);
    }
    void takeControls()
    {
        take(u"userWriting", u"writingControl");
        take(u"userVideo", u"videoControl");
        take(u"userAudio", u"audioControl");
    }
};

void started(Happening& now)
{
    now.setControl("waiting");
    now.entry.set(u"isSelected", false);
}

void transferred(Happening& now)
{
    now.takeControls();
    now.setControl("true");
    if (now.controlType == "video"_L1)
        now.take({u"videoStatus"});
    if (now.controlType != "writing"_L1)
        now.take({u"audioStatus"});
    now.responds();
}

void takenBack(Happening& now)
{
    now.setControl("false");
    now.responds();
}

void updated(Happening& now)
{
    now.take({u"audioStatus", u"videoStatus"});
    now.responds();
}

void denied(Happening& now)
{
    now.takeControls();
    updated(now);
}

void blocked(Happening& now)
{
    now.user.set(u"userBlocked", now.data);
    for (const auto control : {u"userWriting", u"userAudio", u"userVideo"})
        now.user.set(control, "false");
    now.entry.set(u"isSelected", false);
    now.responds();
}

void regrouped(Happening& now)
{
    now.take({u"groupID", u"groupName", u"groupUserType", u"userWriting", u"userVideo", u"userAudio",
              u"videoStatus", u"audioStatus"});
}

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
    Happening now{*entry, entry->record(u"userInfo"), controlType, data};
    effect(now);
    if (!userSettings.isEmpty())
        now.user.set(u"userSettings", userSettings);
    m_participants.changed(*entry);
}

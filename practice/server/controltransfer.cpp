/*
 * Moves audio, video and writing control between users in two steps: the class decides and tells
 * the one client, then that client's confirmation is stored and told to everybody. What the class
 * allows is in a user's controls, what he may still accept is in his offers, and his record and
 * stream hold what was confirmed. An offer leads to a transfer, a grant and a confirmation; taking
 * back revokes at once and is then confirmed too. Each record a client sends passes through
 * complete(), which replaces its claims about identity and controls with what the class knows.
 */
#include "practice/server/controltransfer.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

// For this long after revoke() took writing control away, mayWrite() still says yes, so strokes
// already on their way are accepted.
constexpr auto strokeGrace = 5s;

// The records carry yes and no as text.
QString flag(bool on) { return on ? u"true"_s : u"false"_s; }

// Who leads a group stands in for the presenter in it.
bool handsOver(const User& user, const User& target)
{
    // A leader shares his own group, so he may also hand a control to himself without an offer.
    const bool leads = user.record.text(u"groupUserType") == "gl"_L1 &&
                       user.record.text(u"groupID") == target.record.text(u"groupID");
    return user.isPresenter || (leads && !target.isPresenter);
}

} // namespace

// The table's entries keep a pointer to this object, so they must not be called once it is gone.
void ControlTransfer::answer(CallTable& calls)
{
    const auto on = [&](const QString& name, void (ControlTransfer::*method)(const Call&)) {
        calls.insert(name, [this, method](const Call& call) { (this->*method)(call); });
    };
    on(u"RequestVideoControlAccess"_s, &ControlTransfer::offer);
    on(u"AttendeeDeniedVideoControl"_s, &ControlTransfer::denied);
    on(u"TransferControl"_s, &ControlTransfer::transfer);
    on(u"TransferControlSuccessfully"_s, &ControlTransfer::transferred);
    on(u"TakebackControls"_s, &ControlTransfer::takeBack);
    on(u"TakebackControlsSuccessfully"_s, &ControlTransfer::takenBack);
    on(u"UpdateAudioVideoIcons"_s, &ControlTransfer::statusChanged);
    on(u"ReceiveStreams"_s, &ControlTransfer::listStreams);
}

// The record that travels: what the client sent, except for who the user is and what they hold.
Record ControlTransfer::complete(const Record& sent, const User& user) const
{
    // The order matters: what was sent goes in first, and the fields below overwrite it.
    Record record = brief(sent);
    record.set(u"clientID", user.id);
    for (const QString& field : {u"userID"_s, u"userName"_s, u"userType"_s, u"userSettings"_s, u"groupID"_s,
                                 u"groupName"_s, u"groupUserType"_s})
        record.set(field, user.record.value(field));
    // These come from the controls as they are now, so callers change the controls before they
    // call complete().
    record.set(u"audioControl", flag(user.controls.contains(control::audio)));
    record.set(u"videoControl", flag(user.controls.contains(control::video)));
    record.set(u"writingControl", flag(user.controls.contains(control::writing)));
    // Here the client's word counts; the stored status only fills a gap.
    for (const QString& status : {u"audioStatus"_s, u"videoStatus"_s}) {
        if (record.value(status).isNothing())
            record.set(status, user.record.value(status));
    }
    return record;
}

void ControlTransfer::offer(const Call& call)
{
    const Record sent = call[0].toRecord();
    const QString type = sent.text(u"controlType");
    User* const target = m_audience.online(sent.value(u"clientID"));
    if (!target || !handsOver(call.user, *target) || !isControl(type))
        return;
    // Remembered so that transfer() can tell an accepted offer from a control that somebody simply
    // claims.
    target->offers.insert(type);
    if (type == control::video)
        target->offers.insert(control::audio); // they may take the offer for their voice only
    // complete() writes what the target holds already, but an offer has to show what it would
    // bring. For video both flags become "true"; for audio, only audioControl does.
    Record record = complete(sent, *target);
    record.set(u"audioControl", u"true"_s);
    record.set(u"videoControl", flag(type == control::video));
    m_audience.tell(*target, u"VideoAccessFromPresenter"_s, {record, QString()});
}

void ControlTransfer::denied(const Call& call)
{
    // One refusal drops whatever was offered, not just the type in question.
    call.user.offers.clear();
    m_audience.tellAll(u"AttendeeDeniedVideoControlFS"_s, {false, complete(call[1].toRecord(), call.user)});
}

void ControlTransfer::transfer(const Call& call)
{
    const Record sent = call[0].toRecord();
    const QString type = sent.text(u"controlType");
    User* const target = m_audience.online(sent.value(u"clientID"));
    if (!target || !isControl(type) || target->record.text(u"userBlocked") == "blocked"_L1)
        return;
    // Users may switch on for themselves only what they hold or were offered. After an offer of
    // video, a request for audio passes as well, because offer() added it. Anything else needs
    // somebody who may hand it over.
    const bool isOwn =
        target == &call.user && (target->controls.contains(type) || target->offers.contains(type));
    if (!isOwn && !handsOver(call.user, *target))
        return;
    grant(*target, type, sent);
}

void ControlTransfer::grant(User& user, const QString& type, const Record& request)
{
    // The answer uses up the offers, so an old one cannot be accepted later.
    user.offers.clear();
    user.controls.insert(type);
    // Video brings audio with it. Audio alone takes video away unless the request carries
    // videoControl: somebody with both who asks for audio without that flag is left with audio.
    if (type == control::video)
        user.controls.insert(control::audio);
    else if (type == control::audio && !request.flag(u"videoControl"))
        user.controls.remove(control::video); // who turns on his own microphone keeps his camera
    const Record record = complete(request, user);
    m_audience.tell(user, u"TransferUserControlUFS"_s, {record, type, u"false"_s, streamBase(user, record)});
}

// Clients take such names apart: the fifth piece is the time at which the stream began.
QString ControlTransfer::streamBase(const User& user, const Record& record) const
{
    // A camera that is stopped yields an audio name, although the control is video.
    const bool showsPicture =
        record.text(u"controlType") == control::video && record.text(u"videoStatus") != "videoStopped"_L1;
    // Attendee 12 in group 3 with a picture gets "a12_SESSION_v_3_TIME". Without a group the
    // fourth piece is empty but still there, so the time stays fifth. The session must not contain
    // an underscore, or publisher() would compare only part of it.
    return (user.isPresenter ? u"p"_s : u"a"_s) + QString::number(user.id) + u'_' + m_session +
           (showsPicture ? u"_v_"_s : u"_a_"_s) + user.record.text(u"groupID") + u'_' +
           QString::number(m_scheduler.wallClock().toMSecsSinceEpoch());
}

User* ControlTransfer::publisher(const QString& streamName) const
{
    const QStringList pieces = streamName.split(u'_');
    // Without its first letter, the first piece is the user's id.
    User* const user = m_audience.online(pieces.value(0).mid(1));
    const bool isTheirs =
        user && pieces.value(0).startsWith(user->isPresenter ? u'p' : u'a') && pieces.value(1) == m_session;
    const QString kind = pieces.value(2);
    const bool isScreen = kind == "javaSS"_L1;
    // A screen needs any one control, or the presenter's role; a picture needs video, and every
    // other kind needs audio. With audio control only, "a12_SESSION_a_..." finds its user and
    // "a12_SESSION_v_..." gives null. The presenter too needs the control for voice and picture.
    const bool may =
        isTheirs && (isScreen ? user->isPresenter || !user->controls.isEmpty()
                              : user->controls.contains(kind == "v"_L1 ? control::video : control::audio));
    return may ? user : nullptr;
}

void ControlTransfer::transferred(const Call& call)
{
    User& user = call.user;
    const Record sent = call[0].toRecord();
    const QString type = sent.text(u"controlType");
    // A confirmation counts only for a control that grant() gave and that has not been revoked
    // since.
    if (!user.controls.contains(type))
        return;
    const Record record = complete(sent, user);
    user.record.set(u"userAudio", record.value(u"audioControl"));
    user.record.set(u"userVideo", record.value(u"videoControl"));
    user.record.set(u"userWriting", record.value(u"writingControl"));
    user.record.set(u"audioStatus", record.value(u"audioStatus"));
    user.record.set(u"videoStatus", record.value(u"videoStatus"));
    if (type != control::writing)
        announceStream(user, record);
    m_audience.tellAll(u"UpdatePresenterViewAfterTransferControl"_s, {record, m_audience.streamList()});
}

void ControlTransfer::announceStream(User& user, const Record& record)
{
    const QString name = record.text(u"streamName");
    // The name is the client's choice, so it must lead back to this very user. Otherwise his
    // former stream entry stays as it was.
    if (publisher(name) != &user)
        return;
    // Compared before the entry is replaced. A repeated confirmation under the same name refreshes
    // the fields but is not announced again.
    const bool isNew = user.stream.text(u"stream") != name;
    user.stream = Record{{u"stream"_s, name}, {u"streamType"_s, record.value(u"controlType")}};
    for (const QString& field : {u"userID"_s, u"userName"_s, u"userType"_s, u"groupID"_s, u"videoStatus"_s,
                                 u"audioStatus"_s, u"p2pStatus"_s, u"isIPadUserExist"_s})
        user.stream.set(field, record.value(field));
    if (isNew)
        m_audience.tellAll(u"ReceiveStream"_s, {name, record.value(u"controlType"), user.stream}, &user);
}

void ControlTransfer::revoke(User& user, const QString& type)
{
    // Only a control still held starts the grace period. takeBack() and then takenBack() both come
    // here, and the second call must not prolong it.
    if (type == control::writing && user.controls.contains(type))
        user.writesUntil = m_scheduler.now() + strokeGrace;
    user.controls.remove(type);
    // Audio goes with video, as it came with it in grant(). The reverse does not hold: revoking
    // audio leaves video in the controls.
    if (type == control::video)
        user.controls.remove(control::audio);
    if (type != control::writing)
        user.stream = Record();
}

void ControlTransfer::settle(User& user) const
{
    const std::tuple<QString, QString, QString> fields[] = {
        {control::audio, u"userAudio"_s, u"audioStatus"_s},
        {control::video, u"userVideo"_s, u"videoStatus"_s},
        {control::writing, u"userWriting"_s, {}}};
    for (const auto& [type, held, status] : fields) {
        // Kept only if both allowed and confirmed. Video granted but not yet confirmed has no
        // userVideo flag and is dropped; a control revoked but not yet confirmed as gone loses its
        // leftover flag.
        if (user.controls.contains(type) && user.record.flag(held))
            continue;
        user.controls.remove(type);
        user.record.set(held, u"false"_s);
        if (!status.isEmpty())
            user.record.set(status, QString());
    }
    user.offers.clear();
    user.stream = Record();
}

void ControlTransfer::takeBack(const Call& call)
{
    const Record sent = call[0].toRecord();
    const QString type = sent.text(u"controlType");
    User* const target = m_audience.online(sent.value(u"clientID"));
    // Everybody may give up his own control; taking it from others needs the right to hand it
    // over.
    if (!target || !isControl(type) || (target != &call.user && !handsOver(call.user, *target)))
        return;
    revoke(*target, type);
    if (type != control::writing)
        target->offers.clear();
    // Made after revoke(), so its flags already lack the control.
    Record record = complete(sent, *target);
    record.set(u"isTransferControl", u"false"_s);
    m_audience.tell(*target, u"TakebackUserControlUFS"_s, {record});
}

void ControlTransfer::takenBack(const Call& call)
{
    User& user = call.user;
    const Record sent = call[0].toRecord();
    const QString type = sent.text(u"controlType");
    if (!isControl(type))
        return;
    // Does nothing new after takeBack(), but a client may also report this unasked, and then the
    // control goes here.
    revoke(user, type);
    // Cleared before complete(), which would otherwise fill the old statuses back in where the
    // client sent none.
    if (type != control::writing) {
        user.record.set(u"audioStatus", QString());
        user.record.set(u"videoStatus", QString());
    }
    const Record record = complete(sent, user);
    user.record.set(u"userAudio", record.value(u"audioControl"));
    user.record.set(u"userVideo", record.value(u"videoControl"));
    user.record.set(u"userWriting", record.value(u"writingControl"));
    m_audience.tellAll(u"UpdatePresenterViewAfterTakeback"_s, {record, QString(), m_audience.streamList()});
}

void ControlTransfer::statusChanged(const Call& call)
{
    User& user = call.user;
    const Record record = complete(call[0].toRecord(), user);
    for (const QString& status : {u"audioStatus"_s, u"videoStatus"_s}) {
        user.record.set(status, record.value(status));
        // Without the test, a user who has no stream would get an entry with nothing but statuses
        // in it.
        if (!user.stream.isEmpty())
            user.stream.set(status, record.value(status));
    }
    m_audience.tellAll(
        u"UpdatePresenterViewAfterAudioVideoChange"_s,
        {QString(), user.id, record.value(u"controlType"), QString(), record.value(u"videoStatus"), record});
}

void ControlTransfer::listStreams(const Call& call)
{
    if (call.isAbout(0))
        m_audience.tell(call.user, u"ListenAllStreams"_s,
                        {m_audience.streamList(), call[1].toFlag(), QString::number(call.user.id)});
}

bool ControlTransfer::mayWrite(const Value& userId) const
{
    // An unknown id may not write.
    const User* const user = m_audience.find(userId);
    return user && (user->controls.contains(control::writing) || m_scheduler.now() < user->writesUntil);
}

} // namespace practice

#include "session/republish.h"

#include "base/numbers.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace {

// The user id in "… 18 characters and the type letter, id, _ …": the server's remark about a refused name.
std::optional<int> userIdIn(const QString& description)
{
    const QString named = description.section(u'_', 0, 0).mid(19);
    qsizetype digits = 0;
    while (digits < named.size() && named[digits] >= u'0' && named[digits] <= u'9')
        ++digits;
    bool ok = false;
    const int id = named.first(digits).toInt(&ok);
    return ok ? std::optional(id) : std::nullopt;
}

} // namespace

Republish::Republish(const LayerContext& context, ControlsLayer& controls)
    : m_context(context), m_controls(controls)
{
    m_context.calls.take(u"BadNameLog"_s, this, &Republish::BadNameLog);
    m_context.calls.take(u"dataServerConcLost"_s, this, &Republish::dataServerConcLost);
}

void Republish::BadNameLog(const QString& description)
{
    if (description.isEmpty())
        return;
    m_context.trace(u"BadNameLog strmDesc<>>>>: "_s + description.section(u'_', 0, 0).mid(19) + u',' +
                    QString::number(m_context.info.UserID));
    if (userIdIn(description) == m_context.info.UserID)
        schedule(Reason::BadName, {});
}

void Republish::dataServerConcLost(const QString& detail) { schedule(Reason::ServerClosed, detail); }

void Republish::schedule(Reason reason, const QString& detail)
{
    m_pending = m_context.platform.scheduler.after(2s, [=, this] { republish(reason, detail); });
}

void Republish::republish(Reason reason, const QString& detail)
{
    ControlRecord own = m_controls.audioVideoGlobalObj;
    if (own.isEmpty())
        return;
    const bool video = own.may(Medium::Picture), audio = own.may(Medium::Voice);
    QString infix;
    if (video && own.state(Medium::Picture) != ControlRecord::Never) {
        own.ask(Medium::Picture);
        infix = own.sends(Medium::Picture) ? u"_v_"_s : u"_a_"_s;
    } else if (!video && audio) {
        own.ask(Medium::Voice);
        infix = u"_a_"_s;
    }
    const auto flag = [](bool on) { return on ? u"true"_s : u"false"_s; };
    const QString controlType = own.type();
    m_context.trace(
        u"Republish On Conc Closed and Bandname: "_s +
        QStringList{QString::number(int(reason)), controlType, flag(video), flag(audio)}.join(u','));
    const bool isSending = video || audio; // the type outlasts what was taken back
    if (!isSending || !own.about() || own.isAbout(Medium::Writing) || !m_context.main() ||
        !m_context.streaming())
        return;

    const QString name = streamName(infix);
    m_context.log(int(reason), {controlType + u'_' + name, m_context.info.getStreamingServerIP(), detail,
                                m_context.info.poolName});
    m_controls.TransferUserControlUFS(own.toRecord(), controlType, u"false"_s, name);
}

QString Republish::streamName(const QString& infix) const
{
    const GlobalInfo& info = m_context.info;
    return info.UserType() + QString::number(info.UserID) + u'_' + info.SessionID + infix + info.UserGroupID +
           u'_' + numberText(m_context.time.timeInMilliSec());
}

/*
 * Counts the seconds after an offer to an attendee and reports twice if nothing ends the watch:
 * after 10 seconds, and after 60, when it also stops the timer and calls refuse(). The owner has
 * to set isAsking and refuse before the watch starts, as they are called without a check.
 */
#include "session/noresponsewatch.h"

#include "base/delimited.h"
#include "session/noresponse.h"
#include "session/vcstatus.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void NoResponseWatch::startNoResponseTimer(const QString& controlType)
{
    if (!isDue(controlType))
        return;
    m_seconds = 0;
    m_tick = m_context.platform.scheduler.every(1s, [this, controlType] { tick(controlType); });
}

void NoResponseWatch::controlChanged()
{
    if (!isAsking())
        stop();
}

bool NoResponseWatch::isDue(const QString& controlType) const
{
    const GlobalInfo& info = m_context.info;
    if (info.isPresenter() || info.UserGroupType == "gl"_L1)
        return false;
    return (controlType == "video"_L1 && !info.HasVideoControl) ||
           (controlType == "audio"_L1 && !info.HasAudioControl);
}

void NoResponseWatch::tick(const QString& controlType)
{
    ++m_seconds;
    if (m_seconds == 10) {
        m_context.log(3216, report(u"noRespTen"_s, controlType));
    } else if (m_seconds == 60) {
        // Comes first because controlType belongs to the callback of the timer that stop()
        // cancels, and because isAsking() must describe the offer as it was before refuse() runs.
        const QStringList told = report(u"noRespSixty"_s, controlType);
        stop();
        refuse();
        m_context.log(3217, told);
    }
}

QStringList NoResponseWatch::report(const QString& slot, const QString& controlType) const
{
    const QStringList fields =
        NoResponse{QString::number(m_context.info.UserID), controlType, isAsking()}.fields();
    m_status.updateVCstatus(slot, delimited::join(fields));
    return fields;
}

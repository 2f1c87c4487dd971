#include "session/clockrelay.h"

#include "base/numbers.h"
#include "session/events.h"
#include "shell/globalinfo.h"
#include "shell/pathutilty.h"

#include <QUrlQuery>
#include <cmath>

using namespace Qt::StringLiterals;

ClockRelay::ClockRelay(const LayerContext& context) : m_context(context)
{
    m_context.calls.take(u"RecieveTimerUpdate"_s, this, &ClockRelay::RecieveTimerUpdate);
    m_context.calls.take(u"UpdateAllTimers"_s, this, &ClockRelay::UpdateAllTimers);
    m_context.layer.on<session::LayoutStartLoading>(m_life, [this] { joined(); });
}

// More time that was given on a line that was dead already has reached nobody. Some servers tell how long the
// class was planned, and none of the time that was added since.
void ClockRelay::joined()
{
    const double before = std::exchange(m_classSeconds, m_context.info.SessionTotalTime);
    const int arrived = std::max(0, clampToInt(m_classSeconds - before));
    const int lost = std::exchange(m_onItsWay, 0) - arrived;
    if (lost > 0)
        SendTimerUpdate(QString::number(lost));
}

void ClockRelay::LoginIntoSession() { m_context.callMain(u"LoginIntoSession"_s, {m_context.info.UserID}); }

void ClockRelay::SendTimerUpdate(const QString& seconds)
{
    if (!m_context.main())
        return;
    m_onItsWay += readInt(seconds);
    m_context.callMain(u"UpdateTimer"_s, {m_context.info.UserID, seconds});
    m_context.log(3404, {seconds});
}

void ClockRelay::syncAllTimers() { m_context.callMain(u"SyncAllTimers"_s); }

// Some servers pass on what anybody asks for: a pupil could end the class by making it shorter, or use up
// what its presenter may add.
bool ClockRelay::mayExtend(const Value& userId) const
{
    if (m_context.isOwnId(userId))
        return m_context.info.isPresenter();
    const auto& others = m_context.fields.participantColl;
    return !others || others->indexWhere([&](const Record& entry) {
        const Record user = entry.record(u"userInfo");
        return sameId(user.value(u"userID"), userId) && user.text(u"userType") == "a"_L1;
    }) < 0;
}

void ClockRelay::RecieveTimerUpdate(const Value& userId, int seconds)
{
    if (seconds <= 0 || !mayExtend(userId))
        return;
    m_classSeconds = m_context.info.SessionTotalTime += seconds; // the clock may begin later
    m_context.layer.raise(session::SessionTimeUpdate{seconds});
    if (m_context.isOwnId(userId)) {
        m_onItsWay = std::max(0, m_onItsWay - seconds);
        reportExtension(seconds);
    }
}

void ClockRelay::reportExtension(int seconds)
{
    const auto encoded = [](const QString& text) {
        return QString::fromLatin1(QUrl::toPercentEncoding(text));
    };
    QUrl page(m_context.paths.strTimeUpdationUrl());
    QUrlQuery query;
    query.addQueryItem(u"sessionid"_s, encoded(m_context.info.SessionID));
    query.addQueryItem(u"minutes"_s, encoded(numberText(seconds / 60.0)));
    page.setQuery(query);
    m_context.platform.http.sendDetached({.method = HttpRequest::Post, .url = page});
    m_context.log(3405, {QString::number(seconds)});
}

void ClockRelay::UpdateAllTimers(double periodicTime, double classSeconds, double permanentTime)
{
    m_context.layer.raise(
        session::PeriodicTimerSync{periodicTime, clampToInt(std::round(classSeconds)), permanentTime});
}

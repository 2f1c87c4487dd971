#include "classroom/settingspopupmediator.h"

#include "base/delimited.h"
#include "classroom/classroomconnections.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/timercontainer.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

SettingsPopUpMediator::SettingsPopUpMediator(const SessionServices& services, ControlsLayer& controls,
                                             TimerContainer& clock, ClassroomConnections& connections)
    : m_services(services), m_controls(controls), m_clock(clock), m_connections(connections)
{
    clock.on<session::OpenExtendPopUp>(this, [this] { open(); });
    connect(&clock, &TimerContainer::changed, this, &SettingsPopUpMediator::timeChanged);
    connections.on<FmsConnChatBtn>(this, [this] { emit changed(); });
}

bool SettingsPopUpMediator::open()
{
    const GlobalInfo& info = m_services.info;
    if (!info.isPresenter() || !info.IsSessionOn || info.getParmaClass())
        return false;
    if (m_isOpen)
        return true;
    m_choice = {.allowedMinutes = info.sessionExtensionLimit,
                .extensions = extensionlists::extensions(info.sessionExtensionLimit, m_services.texts),
                .alertLabel = m_services.time.alertVal};
    offerAlerts(m_services.time.minutesLeft);
    m_choice.alertIndex = int(alerts().indexOf(m_choice.alertLabel)); // none, when it has been long ago
    m_isOpen = true;
    emit changed();
    return true;
}

void SettingsPopUpMediator::close()
{
    m_isOpen = false;
    emit changed();
}

bool SettingsPopUpMediator::isEnabled() const { return m_connections.isFmsConnected(); }
QString SettingsPopUpMediator::time() const { return m_clock.strSessionTime(); }

QString SettingsPopUpMediator::end() const
{
    const QDateTime nearestMinute = m_clock.end().addSecs(30); // the clock counts in whole seconds
    return m_services.texts.text(u"classGoesOnUntil"_s).arg(nearestMinute.toLocalTime().toString(u"HH:mm"_s));
}

QStringList SettingsPopUpMediator::labels(const std::vector<TimeEntry>& entries)
{
    QStringList labels;
    for (const auto& entry : entries)
        labels.append(entry.label);
    return labels;
}

TimeEntry SettingsPopUpMediator::extension() const
{
    return m_choice.extensions.empty() ? TimeEntry{m_services.texts.text(u"TmrLimitEnd"_s)}
                                       : m_choice.extensions[size_t(m_choice.extensionIndex)];
}

void SettingsPopUpMediator::offerAlerts(int minutesLeft)
{
    m_choice.alerts = extensionlists::alerts(minutesLeft, m_services.texts);
    m_choice.alertIndex = 0;
    if (m_choice.alerts.empty()) {
        m_choice.lastCall = true;
        m_choice.alertLabel = m_services.texts.text(u"TmrLimitEnd"_s);
    }
}

void SettingsPopUpMediator::pickExtension(int index)
{
    if (index < 0 || index >= int(m_choice.extensions.size()))
        return;
    m_choice.extensionIndex = index;
    const int minutesLeft = m_services.time.minutesLeft;
    if (index > 0 && m_choice.lastCall) {
        offerAlerts(minutesLeft + extension().seconds / 60);
        m_choice.alertChanged = !m_choice.alerts.empty();
        m_choice.alertValue = -1;
        if (m_choice.alertChanged) {
            m_choice.alertIndex = 1;
            m_choice.alertValue = m_choice.alerts[1].seconds;
            m_choice.alertLabel = m_services.texts.text(u"DVBef5Min"_s);
        }
    } else if (index == 0 && m_choice.lastCall && m_choice.allowedMinutes < 5) {
        offerAlerts(minutesLeft);
        m_choice.alertChanged = false;
    }
    emit changed();
}

void SettingsPopUpMediator::pickAlert(int index)
{
    if (index < 0 || index >= int(m_choice.alerts.size()))
        return;
    m_choice.alertIndex = index;
    m_choice.alertLabel = m_choice.alerts[size_t(index)].label;
    m_choice.alertValue = m_choice.alerts[size_t(index)].seconds;
    m_choice.alertChanged = true;
    emit changed();
}

void SettingsPopUpMediator::save()
{
    const Choice& chosen = m_choice;
    const QString extendValue = QString::number(extension().seconds);
    const bool extended = extension().seconds > 0;
    if (extended)
        m_controls.SendTimerUpdate(extendValue);
    if (chosen.alertChanged) {
        m_services.time.alertIndex = chosen.alertIndex;
        m_services.time.alertVal = chosen.alertLabel;
        m_services.info.alertValue = chosen.alertValue;
        m_clock.changeAlertTime(chosen.alertValue);
    }
    const auto flag = [](bool on) { return on ? u"true"_s : u"false"_s; };
    m_controls.log(
        3407, {flag(extended), extendValue, flag(chosen.alertChanged), QString::number(chosen.alertValue)});
    close();
}

void SettingsPopUpMediator::cancel()
{
    m_controls.writeLogs(delimited::join({u"udd"_s, u"3406"_s}), true);
    close();
}

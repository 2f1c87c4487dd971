#include "classroom/settingspopupmediator.h"

#include "base/delimited.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "session/timercontainer.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

SettingsPopUpMediator::SettingsPopUpMediator(const SessionServices& services, ControlsLayer& controls,
                                             TimerContainer& clock)
    : m_services(services), m_controls(controls), m_clock(clock),
      m_allowedMinutes(services.info.sessionExtensionLimit),
      m_extensions(extensionlists::extensions(m_allowedMinutes, services.texts)),
      m_extensionLabel(m_extensions.empty() ? services.texts.text(u"TmrLimitEnd"_s)
                                            : m_extensions.front().label),
      m_alertLabel(services.time.alertVal)
{
    connect(&clock, &TimerContainer::changed, this, &SettingsPopUpMediator::timeChanged);
    offerAlerts(services.time.minutesLeft);
    m_alertIndex = int(alerts().indexOf(m_alertLabel)); // none, when it has been long ago
}

QString SettingsPopUpMediator::time() const { return m_clock.strSessionTime(); }

QStringList SettingsPopUpMediator::labels(const std::vector<TimeEntry>& entries)
{
    QStringList labels;
    for (const auto& entry : entries)
        labels.append(entry.label);
    return labels;
}

void SettingsPopUpMediator::offerAlerts(int minutesLeft)
{
    m_alerts = extensionlists::alerts(minutesLeft, m_services.texts);
    m_alertIndex = 0;
    if (m_alerts.empty()) {
        m_lastCall = true;
        m_alertLabel = m_services.texts.text(u"TmrLimitEnd"_s);
    }
}

void SettingsPopUpMediator::pickExtension(int index)
{
    if (index < 0 || index >= int(m_extensions.size()))
        return;
    const TimeEntry& chosen = m_extensions[size_t(index)];
    m_extendSessionIndex = index;
    m_extensionLabel = chosen.label;
    m_extendValue = chosen.seconds;
    const int minutesLeft = m_services.time.minutesLeft;
    if (index > 0 && m_lastCall) {
        offerAlerts(minutesLeft + chosen.seconds / 60);
        m_alertChanged = !m_alerts.empty();
        m_alertValue = -1;
        if (m_alertChanged) {
            m_alertIndex = 1;
            m_alertValue = m_alerts[1].seconds;
            m_alertLabel = m_services.texts.text(u"DVBef5Min"_s);
        }
    } else if (index == 0 && m_lastCall && m_allowedMinutes < 5) {
        offerAlerts(minutesLeft);
        m_alertChanged = false;
    }
    emit changed();
}

void SettingsPopUpMediator::pickAlert(int index)
{
    if (index < 0 || index >= int(m_alerts.size()))
        return;
    m_alertIndex = index;
    m_alertLabel = m_alerts[size_t(index)].label;
    m_alertValue = m_alerts[size_t(index)].seconds;
    m_alertChanged = true;
    emit changed();
}

void SettingsPopUpMediator::save()
{
    const bool extended = m_extendValue > 0;
    if (extended)
        m_controls.SendTimerUpdate(QString::number(m_extendValue));
    if (m_alertChanged) {
        m_services.time.alertIndex = m_alertIndex;
        m_services.time.alertVal = m_alertLabel;
        m_services.info.alertValue = m_alertValue;
        m_clock.changeAlertTime(m_alertValue);
    }
    const auto flag = [](bool on) { return on ? u"true"_s : u"false"_s; };
    m_controls.log(3407, {flag(extended), QString::number(m_extendValue), flag(m_alertChanged),
                          QString::number(m_alertValue)});
    emit closed();
}

void SettingsPopUpMediator::cancel()
{
    m_controls.writeLogs(delimited::join({u"udd"_s, u"3406"_s}), true);
    emit closed();
}

void SettingsPopUpMediator::setEnabled(bool enabled)
{
    m_enabled = enabled;
    emit changed();
}

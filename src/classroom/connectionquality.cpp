#include "classroom/connectionquality.h"

#include "base/numbers.h"
#include "classroom/classroomconnections.h"
#include "classroom/windowlayout.h"
#include "session/connectionmonitor.h"
#include "session/controlslayer.h"
#include "session/events.h"
#include "session/scontrolslayer.h"
#include "shell/globalinfo.h"
#include "shell/texts.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

QString rate(double kilobytes, double measuredKbps)
{
    const QString now =
        std::isnan(kilobytes) ? u"–"_s : numberText(kilobytes * 8, 1); // before the first report
    return now + u" / "_s + numberText(measuredKbps, 0) + u" (kbps)"_s;
}

} // namespace

ConnectionQuality::ConnectionQuality(const SessionServices& services, ControlsLayer& controls,
                                     SControlsLayer& streaming, const ClassroomConnections& connections)
    : m_services(services), m_controls(controls), m_streaming(streaming), m_connections(connections),
      m_window(services.platform.scheduler)
{
    m_window.titleText = services.texts.text(u"stInfo"_s);
    m_window.topBarHeight = 32;
    m_window.allowMaximize = false;
    m_window.loaderVisible = false;
    m_window.allowShadow = true;
    m_window.hideWindowBox();
    m_streaming.on<session::FillSelfUserDetails>(this, [this] { fillSelfUserInfo(); });
}

void ConnectionQuality::placePanel(const QSizeF& classroom)
{
    constexpr QSizeF size(260, 152);
    constexpr qreal chatInput = 72;
    m_window.setSurroundings(classroom);
    m_window.place(
        {{WindowLayout::besideTools(size.width(), classroom), classroom.height() - size.height() - chatInput},
         size});
}

int ConnectionQuality::bars() const
{
    if (!m_connections.areBothUp()) // the latency is that of the streaming server, and nobody tells it now
        return 0;
    const double latency = m_services.info.LatencyValue;
    return latency < 500 ? 4 : latency < 3000 ? 3 : latency < 7000 ? 2 : latency < 10000 ? 1 : 0;
}

void ConnectionQuality::fillSelfUserInfo()
{
    const ConnectionMonitor* monitor = m_streaming.cm();
    if (!monitor)
        return;
    m_upload = rate(monitor->bandwidthUp, m_controls.getUpBandwidth());
    m_download = rate(monitor->bandwidthDown, m_controls.getDownBandwidth());
    showLatency(monitor->latency);
    emit changed();
}

void ConnectionQuality::showLatency(double ms)
{
    m_grade = ms > 1000 ? 2 : ms > 500 ? 1 : 0;
    if (ms == ConnectionMonitor::silent)
        m_latency = u"> 5s"_s;
    else if (m_grade == 2)
        m_latency = numberText(ms / 1000) + u's';
    else
        m_latency = numberText(ms) + (m_grade == 1 ? u"ms"_s : u" ms"_s);
}

void ConnectionQuality::tapIcon()
{
    m_controls.log(3900);
    m_window.setShown(!m_window.isShown());
}

void ConnectionQuality::pressTracer()
{
    const DebugPanel* panel = m_services.info.debugger();
    if (m_hold.active() || !panel || panel->isShown())
        return;
    m_hold = m_services.platform.scheduler.after(3500ms, [this] { m_services.info.custumDebuggerHandler(); });
}

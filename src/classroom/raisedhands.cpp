#include "classroom/raisedhands.h"

#include "classroom/containerevents.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"
#include "shell/notices/msgstrip.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

RaisedHands::RaisedHands(const SessionServices& services, ControlsLayer& controls, ClassroomPanels& panels,
                         MsgStrip& strip, const EventTarget& container)
    : m_services(services), m_controls(controls), m_panels(panels), m_container(container)
{
    IRaiseHand& hands = *panels.raiseHandNotification;
    hands.on<RaiseHandGenerated>(m_life,
                                 [this](const RaiseHandGenerated& event) { follow(event.attendeeId, true); });
    hands.on<RaiseHandAcknowledged>(m_life, [this, &strip](const RaiseHandAcknowledged& event) {
        if (event.isSeen && sameId(event.attendeeId, m_services.info.UserID))
            strip.showTextualMsg(m_services.texts.text(u"rhTeacherAck"_s), true, 2500ms);
        follow(event.attendeeId, false);
    });
    panels.attendeeListContainer->on<AcknowledgeAttendeeRequest>(
        m_life, [&hands](const AcknowledgeAttendeeRequest& request) {
            hands.acknowledgeByPresenter(request.userId, request.userName);
        });
}

void RaisedHands::raiseOwn()
{
    m_again = m_services.platform.scheduler.after(10s, [this] { unlock(); });
    m_panels.raiseHandNotification->raiseHandToPresenter(QString::number(m_services.info.UserID),
                                                         m_services.info.UserName);
    m_container.raise<UpdateRHCount>();
}

void RaisedHands::unlock()
{
    m_again.cancel();
    m_container.raise<UpdateRHCount>();
}

QString RaisedHands::count() const
{
    const int hands = m_services.info.isPresenter() ? m_panels.raiseHandNotification->raisedHands() : 0;
    return hands > 0 ? QString::number(hands) : QString();
}

void RaisedHands::follow(const QString& attendeeId, bool raised)
{
    if (sameId(attendeeId, m_services.info.UserID))
        m_isOwnUp = raised;
    if (m_services.info.isPresenter()) {
        m_controls.updateParticipantControls(attendeeId, u"raiseHand"_s, {}, {}, raised ? u"1"_s : u"0"_s);
        m_panels.attendeeListContainer->setEnableDisableRhBtn(count());
    }
    m_container.raise<UpdateRHCount>();
}

#include "classroom/classroomwiring.h"

#include "classroom/containerevents.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void ClassroomWiring::open()
{
    if (!isOpen())
        m_reached = Open;
    connectWhatIsDue();
}

// A class that begins while a connection is missing is connected when it is back.
void ClassroomWiring::connectWhatIsDue()
{
    const bool isOn = m_services.info.IsSessionOn;
    if (m_reached == Open && (isOn || m_services.info.isPresenter())) {
        m_reached = OwnWindows;
        connectComponentsToFso();
    }
    if (m_reached == OwnWindows && isOn) {
        m_reached = AllWindows;
        connectComponents2FsoPostLogin();
    }
}

void ClassroomWiring::connectComponentsToFso()
{
    const GlobalInfo& info = m_services.info;
    m_controls.BroadCastOnlineMessage(QString::number(info.UserID));
    m_panels.all(&IClassPart::joined);
    if (info.HasWrittingControl()) {
        m_panels.wbContainer->setTabListEnabled(true);
        m_container.raise<MediaPlayerLaunched>();
    }
    if (info.isPresenter())
        tellAspect();
}

void ClassroomWiring::tellAspect()
{
    const GlobalInfo& info = m_services.info;
    if (info.FMSConnection && info.FMSConnection->isConnected())
        info.FMSConnection->call(u"UpdateAspectAndPremInfo"_s,
                                 {info.isSixteenNine ? u"1"_s : u"0"_s, u"2"_s});
}

void ClassroomWiring::connectComponents2FsoPostLogin()
{
    m_panels.all(&IClassPart::classBegan);
    aVUpdateForUser();
}

void ClassroomWiring::aVUpdateForUser()
{
    const GlobalInfo& info = m_services.info;
    listenAllStreams();
    const QString held = info.HasVideoControl        ? u"video"_s
                         : info.HasAudioControl      ? u"audio"_s
                         : info.HasWrittingControl() ? u"writing"_s
                                                     : QString();
    if (!held.isEmpty())
        m_controls.UserControlUFC(getUpdatedAVInfoObj(m_controls.audioVideoGlobalObj, held, info.UserID));
}

void ClassroomWiring::listenAllStreams()
{
    const GlobalInfo& info = m_services.info;
    m_controls.ReceiveStreams(info.UserID, info.UserP2PStatus == 2);
}

Record getUpdatedAVInfoObj(Record record, const QString& controlType, int userId)
{
    record.set(u"presenterID", "-1");
    record.set(u"controlType", controlType);
    record.set(u"isTransferControl", "true");
    record.set(u"clientID", userId);
    return record;
}

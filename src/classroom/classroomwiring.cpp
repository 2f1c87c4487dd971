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

// Asks the server again for the control that this user holds, so that his stream begins with the class and
// goes on after a lost connection.
void ClassroomWiring::aVUpdateForUser()
{
    const GlobalInfo& info = m_services.info;
    listenAllStreams();
    const auto held = info.HasVideoControl        ? std::optional(Medium::Picture)
                      : info.HasAudioControl      ? std::optional(Medium::Voice)
                      : info.HasWrittingControl() ? std::optional(Medium::Writing)
                                                  : std::nullopt;
    if (!held)
        return;
    m_controls.UserControlUFC(getUpdatedAVInfoObj(m_controls.audioVideoGlobalObj, *held, info.UserID));
}

void ClassroomWiring::listenAllStreams()
{
    const GlobalInfo& info = m_services.info;
    m_controls.ReceiveStreams(info.UserID, info.UserP2PStatus == 2);
}

ControlRecord& getUpdatedAVInfoObj(ControlRecord& record, Medium medium, int userId)
{
    record.ask(medium);
    record.setOwnWish();
    record.setUser(userId);
    return record;
}

#include "shell/globalinfo.h"

#include "base/singleinstance.h"
#include "device/settings.h"
#include "shell/addresses.h"

using namespace Qt::StringLiterals;

void ConnectionFields::forgetConnections()
{
    FMSConnection = nullptr;
    SFMSConnection = nullptr;
    P2PConnection = nullptr;
    localSessionInfo = nullptr;
    m_groupSpecifier.clear();
    p2pNeighborCollection.clear();
}

void ClassFields::SetDataObj(const Record& session)
{
    m_session = session;
    setUserType(session.text(u"userType"));
}

void MediaFields::forgetVideo()
{
    m_videoSizes = {};
    m_videoSizeChanges.clear();
    m_lowBandwidth.clear();
    m_popInHd.clear();
    m_maxHd.clear();
    m_popInH264.clear();
    m_maxH264.clear();
}

ContentFields::ContentFields(const Settings& settings)
    : ContentAPIBasePath(
          addresses::web(settings, u"contentApi"_s, u"/nUvraContentAPI/contentmanager.ashx"_s)),
      pollApiBasePath(addresses::web(settings, u"pollApi"_s, u"/pollmanager.ashx"_s)),
      orgSessionsBucket(addresses::media(settings, u"organisationMedia"_s, u"/cfx/st/"_s)),
      tavloSessionsBucket(addresses::media(settings, u"operatorMedia"_s, u"/cfx/st/"_s)),
      m_omw(addresses::web(settings, u"contentHost"_s, u"/"_s)), m_mw(m_omw), m_nsw(m_omw), m_onsw(m_omw)
{}

GlobalInfo& GlobalInfo::getInstance() { return SingleInstance<GlobalInfo>::get(); }
void GlobalInfo::destroyInstance() { SingleInstance<GlobalInfo>::destroy(); }

GlobalInfo::GlobalInfo(Scheduler& scheduler, const Settings& settings, MakePanel makePanel)
    : ContentFields(settings)
{
    if (SingleInstance<GlobalInfo>::exists())
        throw std::logic_error("Can't Instantiate this class");
    D2FMSIP = settings.text(u"secondMediaServer"_s, addresses::mediaServer(settings));
    if (makePanel)
        m_makePanel = scheduler.after(300ms, [this, makePanel] { m_panel = makePanel(); });
}

GlobalInfo::~GlobalInfo() = default;

void GlobalInfo::removeGlInfoObjects()
{
    forgetConnections();
    forgetVideo();
    dicServerInfo = {};
}

void GlobalInfo::setHasWrittingControl(bool mayWrite)
{
    m_mayWrite = mayWrite;
    raise<WrittingPermission>();
}

void GlobalInfo::DisconnectedSilently()
{
    isDisConnSilently = true;
    raise<SilentDisconnection>();
}

void GlobalInfo::changeWrittingDirection(const QString& direction)
{
    m_direction = direction;
    raise<DirectionChange>();
}

void GlobalInfo::languageChanged() { raise<LanguageChange>(); }

void GlobalInfo::custumDebuggerHandler()
{
    if (m_panel)
        m_panel->setShown(!m_panel->isShown());
}

void GlobalInfo::debug(const QString& line) const
{
    if (m_panel)
        m_panel->setText(line);
}

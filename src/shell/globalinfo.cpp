/*
 * Fills, replaces and clears the shared state of a class. The constructor takes the first
 * configuration from the settings, configure() later replaces a whole group of fields, and
 * removeGlInfoObjects() drops connections, peers, video sizes and camera limits. Changes that
 * others must hear of are stored first and raised as an event afterwards, because listeners read
 * the new value from here.
 */
#include "shell/globalinfo.h"

#include "base/singleinstance.h"
#include "device/settings.h"
#include "shell/addresses.h"
#include "shell/groupof.h"

using namespace Qt::StringLiterals;

// A sign-in sets the id only while no class record is stored; after that the id comes from
// joinedAs().
void UserFields::signedIn(int userId)
{
    if (m_session.isEmpty())
        UserID = userId;
}

void UserFields::SetDataObj(const Record& session)
{
    m_session = session;
    setUserType(session.text(u"userType"));
}

void UserFields::joinedAs(const Record& user)
{
    UserID = user.integer(u"userID");
    UserName = user.text(u"userName");
    setUserType(user.text(u"userType"));
    UserGroupID = groupOf(user);
    UserGroupName = user.text(u"groupName");
    UserGroupType = user.text(u"groupUserType");
}

// The last three bases copy m_omw, which works because the header declares m_omw before them.
// Without a setting of its own, the second media server is the main one.
ConfigurationFields::ConfigurationFields(const Settings& settings)
    : ContentAPIBasePath(
          addresses::web(settings, u"contentApi"_s, u"/nUvraContentAPI/contentmanager.ashx"_s)),
      pollApiBasePath(addresses::web(settings, u"pollApi"_s, u"/pollmanager.ashx"_s)),
      orgSessionsBucket(addresses::media(settings, u"organisationMedia"_s, u"/cfx/st/"_s)),
      tavloSessionsBucket(addresses::media(settings, u"operatorMedia"_s, u"/cfx/st/"_s)),
      D2FMSIP(settings.text(u"secondMediaServer"_s, addresses::mediaServer(settings))),
      m_omw(addresses::web(settings, u"contentHost"_s, u"/"_s)), m_mw(m_omw), m_nsw(m_omw), m_onsw(m_omw)
{}

void ConnectionFields::forgetConnections()
{
    FMSConnection = nullptr;
    SFMSConnection = nullptr;
    localSessionInfo = nullptr;
    dicServerInfo = {};
}

void PeerFields::forgetPeers()
{
    P2PConnection = nullptr;
    p2pNeighborCollection.clear();
    m_specifier.clear();
}

void MediaFields::forgetVideo()
{
    m_videoSizes = {};
    m_videoSizeChanges.clear();
}

GlobalInfo& GlobalInfo::getInstance() { return SingleInstance<GlobalInfo>::get(); }
void GlobalInfo::destroyInstance() { SingleInstance<GlobalInfo>::destroy(); }

GlobalInfo::GlobalInfo(Scheduler& scheduler, const Settings& settings, MakePanel makePanel)
    : ConfigurationFields(settings)
{
    if (SingleInstance<GlobalInfo>::exists())
        throw std::logic_error("Can't Instantiate this class");
    // Without a maker there is no panel, and debug() and custumDebuggerHandler() do nothing.
    if (makePanel)
        m_makePanel = scheduler.after(300ms, [this, makePanel] { m_panel = makePanel(); });
}

GlobalInfo::~GlobalInfo() = default;

void GlobalInfo::removeGlInfoObjects()
{
    forgetConnections();
    forgetPeers();
    forgetVideo();
    // Assigning an empty value clears all the camera matrices; hosts and switches stay as they
    // are.
    configure(CameraSettings());
}

void GlobalInfo::configure(const ConfigurationFields& told)
{
    // The cast limits the assignment to this one base, so the user, the connections and the other
    // groups keep their values.
    static_cast<ConfigurationFields&>(*this) = told;
}
void GlobalInfo::configure(const CameraSettings& told) { static_cast<CameraSettings&>(*this) = told; }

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

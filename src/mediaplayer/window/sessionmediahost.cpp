#include "mediaplayer/window/sessionmediahost.h"

#include "mediaplayer/display/commoneventdispatcher.h"
#include "mediaplayer/window/medialayer.h"
#include "rtmp/connection.h"
#include "session/classtime.h"
#include "session/controlslayer.h"
#include "shell/globalinfo.h"
#include "shell/notices/alert.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace mediaplayer {

SessionMediaHost::SessionMediaHost(const SessionServices& services, ControlsLayer& controls)
    : m_services(services),
      m_controls(controls), m_display{services.platform, services.texts, CommonEventDispatcher::getInstance()}
{
    services.info.on<WrittingPermission>(m_life, [this] { raise(WritingControlChanged{}); });
}

std::unique_ptr<rtmp::SharedObject> SessionMediaHost::sharedObject(const QString& name)
{
    rtmp::Connection* const main = m_services.info.FMSConnection;
    return main && main->isConnected() ? main->sharedObject(name) : nullptr;
}

int SessionMediaHost::userId() const { return m_services.info.UserID; }
bool SessionMediaHost::isPresenter() const { return m_services.info.isPresenter(); }
bool SessionMediaHost::hasWritingControl() const { return m_services.info.HasWrittingControl(); }
double SessionMediaHost::classTime() const { return m_services.time.permaElapsedTimeInMilliSec(); }

bool SessionMediaHost::hasHappened(double moment) const { return m_services.time.hasHappened(moment); }

bool SessionMediaHost::hasOtherPresenter() const
{
    const auto& others = m_controls.participantColl;
    const auto isPresenter = [](const Record& each) {
        return each.record(u"userInfo").text(u"userType") == "p"_L1;
    };
    return others && others->indexWhere(isPresenter) >= 0;
}

QString SessionMediaHost::organisationMedia() const { return m_services.info.orgSessionsBucket; }
QString SessionMediaHost::operatorMedia() const { return m_services.info.tavloSessionsBucket; }

QUrl SessionMediaHost::library() const
{
    const GlobalInfo& info = m_services.info;
    const auto encoded = [](const QString& text) {
        return QString::fromLatin1(QUrl::toPercentEncoding(text));
    };
    return QUrl(info.ContentAPIBasePath + u"?method=mediacontent&AccountNumber=%1&UserCode=%2"_s.arg(
                                              encoded(info.AccountNo), encoded(info.UserCode)));
}

void SessionMediaHost::log(int code, const QStringList& fields) { m_controls.log(code, fields); }

bool SessionMediaHost::isFirstFilm()
{
    LocalStore* const store = m_services.info.localSessionInfo;
    const QString key = u"mp_"_s + m_services.info.SessionID;
    if (!store || store->value(key).toText() == "y"_L1)
        return false;
    store->set(key, "y");
    return true;
}

void SessionMediaHost::say(const QString& textKey) { m_services.alert.show(m_services.texts.text(textKey)); }

std::unique_ptr<IMedia> makeMediaPlayer(const WindowContext& context)
{
    return std::make_unique<MediaLayer>(
        *context.frame, std::make_unique<SessionMediaHost>(context.services, context.controls));
}

} // namespace mediaplayer

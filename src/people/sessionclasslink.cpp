#include "people/sessionclasslink.h"

#include "device/stores.h"
#include "rtmp/connection.h"
#include "session/controlslayer.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

namespace people {

rtmp::Connection* SessionClassLink::connection() const
{
    rtmp::Connection* const main = m_services.info.FMSConnection;
    return main && main->isConnected() ? main : nullptr;
}

bool SessionClassLink::call(const QString& method, const ValueList& arguments)
{
    rtmp::Connection* const main = connection();
    if (main)
        main->call(method, arguments);
    return main;
}

std::unique_ptr<rtmp::SharedObject> SessionClassLink::sharedObject(const QString& name)
{
    rtmp::Connection* const main = connection();
    return main ? main->sharedObject(name) : nullptr;
}

int SessionClassLink::userId() const { return m_services.info.UserID; }
QString SessionClassLink::userName() const { return m_services.info.UserName; }
bool SessionClassLink::isPresenter() const { return m_services.info.isPresenter(); }
std::shared_ptr<RecordList> SessionClassLink::participants() const { return m_controls.participantColl; }

QString SessionClassLink::keyOf(const QString& partner) const
{
    const GlobalInfo& info = m_services.info;
    return u"chat_%1_%2_%3"_s.arg(info.SessionID).arg(info.UserID).arg(partner);
}

QString SessionClassLink::lastRead(const QString& partner) const
{
    const LocalStore* const store = m_services.info.localSessionInfo;
    return store ? store->value(keyOf(partner)).toText() : QString();
}

void SessionClassLink::setLastRead(const QString& partner, const QString& message)
{
    LocalStore* const store = m_services.info.localSessionInfo;
    if (store && lastRead(partner) != message)
        store->set(keyOf(partner), message);
}

void SessionClassLink::log(int code, const QStringList& fields) { m_controls.log(code, fields); }
void SessionClassLink::countChat(qsizetype characters)
{
    m_services.figures.chatSentBytesPerMin += double(characters);
}

} // namespace people

#include "people/sessionclasslink.h"

#include "rtmp/connection.h"
#include "session/controlslayer.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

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
void SessionClassLink::log(int code, const QStringList& fields) { m_controls.log(code, fields); }
void SessionClassLink::countChat(qsizetype characters)
{
    m_services.figures.chatSentBytesPerMin += double(characters);
}

} // namespace people

#include "whiteboard/window/sessionboardhost.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "rtmp/connection.h"
#include "session/controlslayer.h"
#include "session/scontrolslayer.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

bool SessionBoardHost::isConnected() const
{
    const rtmp::Connection* connection = m_services.info.FMSConnection;
    return connection && connection->isConnected();
}

bool SessionBoardHost::isReceiving() const
{
    return isConnected() && m_services.info.FMSConnection->isReceiving();
}

void SessionBoardHost::call(const QString& method, const ValueList& arguments)
{
    if (isConnected())
        m_services.info.FMSConnection->call(method, arguments);
}

std::unique_ptr<rtmp::SharedObject> SessionBoardHost::sharedObject(const QString& name)
{
    return m_services.info.FMSConnection->sharedObject(name);
}

QString SessionBoardHost::userId() const { return QString::number(m_services.info.UserID); }
std::chrono::milliseconds SessionBoardHost::classTimeAtJoin() const
{
    return std::chrono::milliseconds(clampToInt(m_services.info.SessionTime));
}
bool SessionBoardHost::HasWrittingControl() const { return m_services.info.HasWrittingControl(); }
QString SessionBoardHost::nameOf(const QString& userId) const
{
    return m_controls.dicIdToNames.value(userId.toInt());
}

void SessionBoardHost::recordSent(qsizetype characters)
{
    count(m_services.figures.wbSentBytesPerMin, characters);
}
void SessionBoardHost::recordReceived(qsizetype characters)
{
    count(m_services.figures.wbRecBytesPerMin, characters);
}

void SessionBoardHost::count(double& total, qsizetype characters) const
{
    total = m_streaming.isFacingLatency() ? total + double(characters) : 0;
}

void SessionBoardHost::writeLogs(const QString& code, const QStringList& fields)
{
    QString line = delimited::join({u"udd"_s, code, {}});
    if (!fields.isEmpty())
        line += u'|' + delimited::plain(fields.join(u'|')) + u'|';
    m_controls.writeLogs(line, true);
}

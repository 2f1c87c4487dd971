/*
 * Turns log lines into entries that describe the user and the class, and sends them by one of two
 * ways: as text through the LogSource, or as slots of a shared object. Between expectLog and
 * openLog, lines for the shared object wait in m_early; closeLog drops what still waits.
 */
#include "shell/vclogger.h"

#include "base/delimited.h"
#include "base/numbers.h"
#include "rtmp/connection.h"
#include "shell/globalinfo.h"

using namespace Qt::StringLiterals;

void VCLogger::writeInfo(const QString& line, bool important, bool, bool)
{
    const GlobalInfo& info = m_source.info();
    if (!important || !info.FMSConnection || !info.FMSConnection->isConnected())
        return;
    if (info.getTxtLogs()) {
        m_source.writetxtLogs(entry(line));
        return;
    }
    // The stamp rises by at least one, so two lines at time 1000 get 1000 and 1001.
    const QString slot = u"logs_%1_%2"_s.arg(info.UserID).arg(nextStamp());
    if (errorSharedObjects)
        errorSharedObjects->set(slot, entry(line));
    else if (m_isLogDue)
        m_early.emplace_back(slot, entry(line));
}

void VCLogger::openLog(std::unique_ptr<rtmp::SharedObject> log)
{
    errorSharedObjects = std::move(log);
    // `log` must not be null when lines are waiting. The exchange empties the list, so none is
    // sent twice.
    for (const auto& [slot, entry] : std::exchange(m_early, {}))
        errorSharedObjects->set(slot, entry);
}

void VCLogger::closeLog()
{
    errorSharedObjects.reset();
    m_isLogDue = false;
    m_early.clear();
}

QString VCLogger::entry(const QString& line) const
{
    const GlobalInfo& info = m_source.info();
    // Group 5, "Red", led by the user, becomes the one field "5::Red::gl".
    return delimited::frame(
        {info.inLog(QString::number(info.staticId)), QString::number(info.UserID),
         delimited::plain(info.UserName), info.UserType(),
         delimited::plain(
             QStringList{info.UserGroupID, info.UserGroupName, info.UserGroupType}.join("::"_L1)),
         info.IsSessionOn ? u"true"_s : u"false"_s, line, numberText(m_source.timeElapsedInSeconds()),
         m_source.currentServerTime()});
}

// Two lines of the same millisecond would take each other's place.
qint64 VCLogger::nextStamp() { return m_stamp = std::max<qint64>(m_clock.now().count(), m_stamp + 1); }

#pragma once

#include "base/scheduler.h"
#include "rtmp/sharedobject.h"

class GlobalInfo;

// What a log entry tells about the running class, and the way of text logs to the server.
class LogSource
{
public:
    virtual ~LogSource() = default;
    virtual const GlobalInfo& info() const = 0;
    virtual double timeElapsedInSeconds() const = 0;
    virtual QString currentServerTime() const = 0; // empty before the first latency report
    virtual void writetxtLogs(const QString& entry) = 0;
};

// Sends usage log lines to the media server. Nothing is kept on the device, and a line that cannot be sent
// now is lost, unless the log is to be opened soon. Components log through writeLogs of the control layer.
class VCLogger
{
public:
    VCLogger(const Scheduler& clock, LogSource& source) : m_clock(clock), m_source(source) {}

    // Lines that are not important are dropped. The two traces have no effect.
    void writeInfo(const QString& line = {}, bool important = false, bool trace = false,
                   bool debuggerTrace = false);

    // Between a join and its loss.
    void expectLog() { m_isLogDue = true; }
    void openLog(std::unique_ptr<rtmp::SharedObject> log); // "rec_" + session id
    void closeLog();

private:
    QString entry(const QString& line) const;
    qint64 nextStamp();

    const Scheduler& m_clock;
    LogSource& m_source;
    qint64 m_stamp = -1;
    std::unique_ptr<rtmp::SharedObject> errorSharedObjects;
    bool m_isLogDue = false;
    std::vector<std::pair<QString, QString>> m_early; // slots and their entries
};

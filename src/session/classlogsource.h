/*
 * Lets the logger read the global data, the time of the class and the server's time, each fetched
 * anew on every call, and send entries to the server.
 */
#pragma once

#include "session/classtime.h"
#include "session/userexpdata.h"
#include "shell/globalinfo.h"
#include "shell/vclogger.h"

// What the logger adds to each line about the class that runs.
class ClassLogSource final : public LogSource
{
public:
    ClassLogSource(const ClassTime& time, const UserExpData& figures) : m_time(time), m_figures(figures) {}

    const GlobalInfo& info() const override { return GlobalInfo::getInstance(); }
    double timeElapsedInSeconds() const override { return m_time.timeElapsedInSeconds(); }
    QString currentServerTime() const override { return m_figures.currentServerTime; }
    void writetxtLogs(const QString& entry) override;

private:
    // Only references: both objects must outlive this one.
    const ClassTime& m_time;
    const UserExpData& m_figures;
};

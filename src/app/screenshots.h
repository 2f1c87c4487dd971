#pragma once

#include "app/program.h"

class QQuickWindow;

// Leaves a picture of every screen and every state of a class that the program reaches, and ends the program
// when the class has run for a while, or when nothing new has been seen for long. Without a class to go to,
// the first screen is the last.
class Screenshots : public QObject
{
    Q_OBJECT
public:
    Screenshots(Program& program, Platform& platform, QQuickWindow& window, const QString& folder,
                bool toClass);
    bool reachedClass() const { return m_reachedClass; }

private:
    void watch();
    void watchClass();
    void see(const QString& what);

    Program& m_program;
    Platform& m_platform;
    QQuickWindow& m_window;
    const QString m_folder;
    const bool m_toClass;
    int m_count = 0;
    bool m_reachedClass = false;
    Timer m_settled;
    Timer m_end;
};

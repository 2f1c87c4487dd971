#pragma once

#include <QStringList>

// What a Linux desktop has to know to open addresses of our own schemes with this program.
struct DesktopEntry
{
    QStringList command; // the program and its arguments; the address comes behind them
    QStringList schemes; // "fb1" for fb1://…

    QString text() const;
    // Writes it for this user, and asks the desktop to use it. Whoever chose another program later keeps it.
    void install() const;
};

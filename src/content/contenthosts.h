#pragma once

#include <QString>
#include <vector>

// The addresses of slides and pages were written when a file was converted, and its host may have moved
// since. Files of hosts that are known are fetched from where the class says they lie now; all others only
// follow the scheme of the class.
struct ContentHosts
{
    struct Host
    {
        QString name; // with its port, if it has one; an empty one matches nothing
        QString base; // ends in "/"
    };
    std::vector<Host> hosts; // the first that matches decides
    QString scheme = QStringLiteral("https://");

    QString fileAddress(const QString& address) const;   // the base and the name of the file
    QString folderAddress(const QString& address) const; // the base alone
    QString inScheme(const QString& address) const;      // http and https only give way to each other

private:
    const Host* find(const QString& address) const;
};

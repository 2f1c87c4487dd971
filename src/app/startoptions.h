#pragma once

#include "device/desktopentry.h"
#include "device/settings.h"

#include <QCommandLineParser>

// What the program is told when it starts: by its options, and by the settings of the machine.
class StartOptions
{
public:
    // Ends the program when it is only asked for its version or its options, or is told one that it hasn't.
    explicit StartOptions(const QStringList& arguments);

    Settings settings() const;
    QString storeFolder() const;
    QString link() const;
    QString userName() const { return m_options.value(QStringLiteral("user")); }
    QString screenshots() const { return m_options.value(QStringLiteral("screenshots")); } // their folder
    bool isInWindow() const { return m_options.isSet(QStringLiteral("window")); }

    // Invitations and the browser's answer to a sign-in open the same client again, with the same store.
    DesktopEntry linkHandler(const QStringList& schemes) const;

private:
    QCommandLineParser m_options;
};

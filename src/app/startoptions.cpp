#include "app/startoptions.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

bool load(Settings& settings, const QString& file)
{
    const bool isThere = settings.load(file);
    if (!isThere)
        qWarning("cannot read %s", qPrintable(file));
    return isThere;
}

// A school writes one file for all users of a tablet; a user's own wins over it.
void loadOfMachine(Settings& settings)
{
    QStringList files = QStandardPaths::locateAll(QStandardPaths::GenericConfigLocation, u"classroom.conf"_s);
    while (!files.isEmpty())
        load(settings, files.takeLast());
}

void becomePractice(Settings& settings, const QString& web, const QString& mediaServer)
{
    for (const auto& service : {u"webService"_s, u"socialDialog"_s, u"socialProfile"_s})
        settings.set(service, web);
    settings.set(u"socialLoginId"_s, u"1"_s);
    settings.set(u"mediaServer"_s, mediaServer.section(u':', 0, 0));
    settings.set(u"mediaPorts"_s, mediaServer.section(u':', 1, 1));
    settings.set(u"defaultMedia"_s, u"rtmp://%1/cfx/st/"_s.arg(mediaServer));
    settings.set(u"protectedMedia"_s, u"rtmpe://%1/cfx/st/"_s.arg(mediaServer));
    settings.set(u"trial"_s, u"1"_s);
}

} // namespace

StartOptions::StartOptions(const QStringList& arguments)
{
    m_options.setApplicationDescription(u"Joins a live class."_s);
    m_options.addHelpOption();
    m_options.addVersionOption();
    m_options.addPositionalArgument(u"link"_s, u"A class link to open."_s, u"[link]"_s);
    m_options.addOptions({
        {u"settings"_s, u"A file of settings, name=value, instead of the machine's classroom.conf."_s,
         u"file"_s},
        {u"set"_s, u"One setting; may be repeated."_s, u"name=value"_s},
        {u"store"_s, u"Where this client keeps its data."_s, u"folder"_s},
        {u"window"_s, u"Open in a window instead of on the whole screen."_s},
        {u"practice"_s, u"The web address of a practice classroom; everything is asked there."_s,
         u"address"_s},
        {u"media"_s, u"Host and port of its media server."_s, u"host:port"_s},
        {u"link"_s, u"A class to enter at once."_s, u"link"_s},
        // Not "name": on X11 Qt keeps that one for itself.
        {u"user"_s, u"The name to enter it with."_s, u"name"_s},
        {u"screenshots"_s, u"Leave a picture of every screen in this folder, then end."_s, u"folder"_s},
    });
    m_options.process(arguments);
}

Settings StartOptions::settings() const
{
    Settings settings;
    const bool isPractice = m_options.isSet(u"practice"_s);
    const bool hasOwn = m_options.isSet(u"settings"_s) && load(settings, m_options.value(u"settings"_s));
    if (!hasOwn && !isPractice)
        loadOfMachine(settings);
    if (isPractice)
        becomePractice(settings, m_options.value(u"practice"_s), m_options.value(u"media"_s));
    for (const auto& one : m_options.values(u"set"_s))
        settings.set(one.section(u'=', 0, 0), one.section(u'=', 1));
    for (const auto& name : settings.unknown())
        qWarning("there is no setting \"%s\"", qPrintable(name));
    for (const auto& setting : settings.noAddresses())
        qWarning("%s is no address of the web, which begins with https://", qPrintable(setting));
    return settings;
}

QString StartOptions::storeFolder() const
{
    return m_options.isSet(u"store"_s)
               ? m_options.value(u"store"_s)
               : QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation);
}

QString StartOptions::link() const
{
    return m_options.isSet(u"link"_s) ? m_options.value(u"link"_s) : m_options.positionalArguments().value(0);
}

// A tapped invitation starts the program in another folder than this one, and perhaps in another home, which
// a copy of this one became.
DesktopEntry StartOptions::linkHandler(const QStringList& schemes) const
{
    QStringList command{QCoreApplication::applicationFilePath()};
    if (m_options.isSet(u"store"_s))
        command.append(u"--store="_s + QFileInfo(storeFolder()).absoluteFilePath());
    if (isInWindow())
        command.append(u"--window"_s);
    if (m_options.isSet(u"settings"_s))
        command.append(u"--settings="_s + QFileInfo(m_options.value(u"settings"_s)).absoluteFilePath());
    for (const auto& option : {u"set"_s, u"practice"_s, u"media"_s}) {
        for (const auto& value : m_options.values(option))
            command.append(u"--%1=%2"_s.arg(option, value));
    }
    return {command, schemes};
}

#include "device/desktopentry.h"

#include "device/wholefile.h"

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>

using namespace Qt::StringLiterals;

namespace {

// Not the name of the program's own entry, which this hidden one would take out of the desktop's menu.
const QString fileName = u"classroom-links.desktop"_s;

// A desktop reads a command twice: as a value of the file, then as a line with quotes and %-codes. Simple
// ones know no quotes: what needs none has none.
QString quoted(const QString& argument)
{
    static const QRegularExpression simple(u"^[\\w./:=+,-]+$"_s);
    if (simple.match(argument).hasMatch())
        return argument;
    QString text;
    for (const QChar c : argument) {
        if (c == u'%')
            text += u'%';
        if (c == u'\\')
            text += u"\\\\\\"_s;
        else if (c == u'"' || c == u'`' || c == u'$')
            text += u"\\\\"_s;
        text += c;
    }
    return u'"' + text + u'"';
}

// A start from the menu brings no settings. Invitations then stay with the one that did; only a practice
// classroom's are gone with it.
bool isPractice(const QByteArray& entry) { return entry.contains("--practice="); }
bool knowsService(const QByteArray& entry) { return entry.contains("--set") && !isPractice(entry); }

QStringList types(const QStringList& schemes)
{
    QStringList found;
    for (const auto& scheme : schemes)
        found.append(u"x-scheme-handler/"_s + scheme);
    return found;
}

} // namespace

QString DesktopEntry::text() const
{
    QStringList line;
    for (const auto& argument : command)
        line.append(quoted(argument));
    // Only with StartupNotify some desktops give the right to bring the running window to the front.
    return u"[Desktop Entry]\nType=Application\nName=Classroom\nNoDisplay=true\nStartupNotify=true\n"
           "Exec=%1 %u\nMimeType=%2;\n"_s.arg(line.join(u' '), types(schemes).join(u';'));
}

void DesktopEntry::install() const
{
    const QString folder = QStandardPaths::writableLocation(QStandardPaths::ApplicationsLocation);
    const QString path = QDir(folder).filePath(fileName);
    const QByteArray wanted = text().toUtf8();
    if (QFile old(path); old.open(QIODevice::ReadOnly)) {
        const QByteArray there = old.readAll();
        if (there == wanted || (knowsService(there) && !knowsService(wanted) && !isPractice(wanted)))
            return;
    }
    QDir().mkpath(folder);
    if (!writeWhole(path, wanted))
        return; // invitations will not open this program
    QProcess::startDetached(u"xdg-mime"_s, QStringList{u"default"_s, fileName} + types(schemes));
}

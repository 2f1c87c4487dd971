/*
 * Answers questions about the machine from Qt and, for memory and routes, from files under /proc;
 * a setting goes first where there is one to pose with. Nothing is cached: each call looks again.
 * A timer builds the list of networks every two seconds, condenses it to a short text and tells
 * listeners when that differs from the last one. The settings are held by reference and have to
 * outlive the device.
 */
#include "device/localdevice.h"

#include "device/networklink.h"

#include <QFile>
#include <QGuiApplication>
#include <QLocale>
#include <QNetworkInterface>
#include <QScreen>
#include <QSysInfo>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// A connected wifi and an idle mobile link give "wifi+mobile-". Only kind, state and order count,
// so a new address goes unnoticed unless it changes one of these.
QString fingerprint(const QList<NetworkInterface>& interfaces)
{
    QString text;
    for (const auto& one : interfaces)
        text += one.name + (one.active ? u"+"_s : u"-"_s);
    return text;
}

QByteArray contentOf(const QString& path) // empty on systems without it
{
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Of a file with lines like "MemFree:  1234 kB".
double bytesIn(const QString& path, const QByteArray& key)
{
    // With the key "MemFree:" the line above leaves "1234 kB", and 1234 * 1024 makes 1263616
    // bytes. A file that can't be read has no matching line and ends in 0.
    for (const auto& line : contentOf(path).split('\n')) {
        if (line.startsWith(key))
            return line.mid(key.size()).trimmed().split(' ').value(0).toDouble() * 1024;
    }
    return 0;
}

NetworkLink linkOf(const QNetworkInterface& interface)
{
    NetworkLink link{interface.name()};
    link.running = interface.flags().testFlag(QNetworkInterface::IsUp) &&
                   interface.flags().testFlag(QNetworkInterface::IsRunning);
    // Where the system doesn't say what stands behind an interface, it is taken for a device.
    const QString about = u"/sys/class/net/"_s + link.name;
    // On Linux a bridge or a tunnel has a folder there without "device" in it, and so is not
    // hardware.
    link.hardware = !QFile::exists(about) || QFile::exists(about + u"/device"_s);
    for (const auto& entry : interface.addressEntries())
        link.addresses.append(entry.ip());
    return link;
}

} // namespace

// The first fingerprint already reads m_settings through interfaces(), so m_settings must stay
// declared before m_seen.
LocalDevice::LocalDevice(Scheduler& scheduler, const Settings& settings)
    : m_settings(settings), m_seen(fingerprint(interfaces()))
{
    // Not every system tells about changes, and the list is short.
    m_watch = scheduler.every(2s, [this] {
        const QString now = fingerprint(interfaces());
        if (now == m_seen)
            return;
        m_seen = now;
        emit networkChanged();
    });
}

QString LocalDevice::osCode() const
{
    const QString posed = m_settings.text(u"os"_s);
    if (!posed.isEmpty())
        return posed;
#if defined(Q_OS_ANDROID)
    return u"android"_s;
#elif defined(Q_OS_IOS)
    return u"ios"_s;
#elif defined(Q_OS_WINDOWS)
    return u"windows"_s;
#else
    return {};
#endif
}

QString LocalDevice::osDescription() const
{
    // The others in a class know a tablet by this name.
    return osCode() == "ios"_L1 ? u"iPhone OS "_s + QSysInfo::productVersion()
                                : QSysInfo::prettyProductName();
}

int LocalDevice::dpi() const
{
    const int posed = m_settings.number(u"dpi"_s);
    if (posed > 0)
        return posed;
#if defined(Q_OS_ANDROID) || defined(Q_OS_IOS)
    if (const auto* screen = QGuiApplication::primaryScreen())
        return qRound(screen->physicalDotsPerInch());
#endif
    return 160; // a desk's screen stands further away than its dots tell
}

QString LocalDevice::language() const
{
    const QString posed = m_settings.text(u"language"_s);
    // "de_DE" becomes "de".
    return posed.isEmpty() ? QLocale::system().name().section(u'_', 0, 0) : posed;
}

QString LocalDevice::propertyFile() const
{
    const QString posed = m_settings.text(u"propertyFile"_s);
    return posed.isEmpty() ? u"/system/build.prop"_s : posed;
}

double LocalDevice::freeMemory() const { return bytesIn(u"/proc/meminfo"_s, "MemAvailable:"); }
double LocalDevice::usedMemory() const { return bytesIn(u"/proc/self/status"_s, "VmRSS:"); }
double LocalDevice::privateMemory() const { return bytesIn(u"/proc/self/status"_s, "RssAnon:"); }

QList<NetworkInterface> LocalDevice::interfaces() const
{
    const QStringList out = waysOut(contentOf(u"/proc/net/route"_s));
    QList<NetworkInterface> found;
    for (const auto& one : QNetworkInterface::allInterfaces()) {
        const NetworkLink link = linkOf(one);
        if (one.flags() & QNetworkInterface::IsLoopBack || !isNetwork(link, out))
            continue;
        // "wwan0" is mobile by its name, a PPP link by its type; "eth0" and "wlan0" fall through
        // to wifi.
        const bool mobile = one.type() == QNetworkInterface::Ppp || link.name.startsWith(u"rmnet") ||
                            link.name.startsWith(u"wwan") || link.name.startsWith(u"pdp");
        found.append({mobile ? u"mobile"_s : u"wifi"_s, isConnected(link)});
    }
    // Everything on this one machine: a trial against the practice classroom works without any network.
    const bool isTrial = m_settings.flag(u"trial"_s);
    // Also true of an empty list. The result therefore has at least one entry: with no network it
    // is an inactive wifi, or an active one in a trial. A trial whose only wifi is down gets a
    // second, active one behind it.
    const bool isCutOff =
        std::none_of(found.begin(), found.end(), [](const NetworkInterface& one) { return one.active; });
    if (found.isEmpty() || (isTrial && isCutOff))
        found.append({u"wifi"_s, isTrial});
    return found;
}

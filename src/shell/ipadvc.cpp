/*
 * Takes the program from start-up to its first screen and into a class. preInitialize() looks up
 * the system, on which creationComplete() and install() later branch. initialize() sends the
 * version check; creationComplete() starts to watch the network and incoming links and asks for
 * the public address. The replies come in callbacks, independent of which screen is shown. Links
 * go through takeLink(), which hands them to the active screen.
 */
#include "shell/ipadvc.h"

#include "net/xml.h"
#include "shell/alertspeaker.h"
#include "shell/checkdeviceconfig.h"
#include "shell/getpublicip.h"
#include "shell/linktaker.h"
#include "shell/pathutilty.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

constexpr int maxAddressRetries = 3;
constexpr auto ownScheme = "openclassroom-invites"_L1;

// The class link without its "http://". It comes inside an address of our scheme, often without one of its
// own, or as it is when somebody starts the program with it.
QString linkIn(const QString& argument)
{
    const QString link = argument.startsWith("http"_L1) ? argument : argument.mid(ownScheme.size() + 3);
    const auto mark = link.indexOf("//"_L1);
    return mark < 0 ? link : link.mid(mark + 2);
}

QString signInScheme(const PathUtilty& paths) { return u"fb"_s + paths.strFBId(); }

bool isWifi(const QString& name)
{
    return name == "en0"_L1 || name == "en1"_L1 || name.compare("wifi"_L1, Qt::CaseInsensitive) == 0;
}

bool isMobile(const QString& name)
{
    return name == "pdp_ip0"_L1 || name == "pdp_ip1"_L1 || name == "pdp_ip2"_L1 ||
           name.compare("mobile"_L1, Qt::CaseInsensitive) == 0;
}

} // namespace

QString IpadVC::version() { return QStringLiteral(CLASSROOM_VERSION); }

IpadVC::IpadVC(Platform& platform, const Services& services)
    : Application(platform.scheduler), m_platform(platform), m_services(services)
{
    QObject::connect(&update, &AppUpdate::installApp, &m_life, [this] { install(); });
}

void IpadVC::preInitialize()
{
    m_services.device.getDeviceOS();
    m_services.device.getDeviceDPI();
}

void IpadVC::initialize()
{
    facade.startup(vwAppOptions);
    m_versionCall = m_platform.http.send({HttpRequest::Get, QUrl(m_services.paths.strChkAppUpdateXmlUrl())},
                                         [this](const HttpReply& reply) { checkVersion(reply); });
}

void IpadVC::creationComplete()
{
    if (m_services.device.GetOSType() == "android"_L1)
        NativeDeviceInfo(m_services.device.properties, m_platform.device.propertyFile()).parse();
    m_platform.system.keepAwake(true);
    QObject::connect(&m_platform.device, &DeviceInfo::networkChanged, &m_life, [this] { checkInterfaces(); });
    // The signal tells only of later changes, so the state at start-up is read here.
    checkInterfaces();
    askPublicAddress();
    QObject::connect(&m_platform.system, &System::linkReceived, &m_life,
                     [this](const QString& argument) { takeLink(argument); });
}

QStringList IpadVC::schemes() const
{
    QStringList found{QString(ownScheme)};
    if (!m_services.paths.strFBId().isEmpty()) // without an id it would be somebody else's
        found.append(signInScheme(m_services.paths));
    return found;
}

void IpadVC::showFirstScreen(const QString& link)
{
    if (isSignIn(link)) {
        // The view must stand before the signal goes out, or nothing there could hear it.
        vwAppOptions.pushView(u"AppOptionsViewMVC"_s);
        emit m_platform.system.linkReceived(
            link); // the sign-in waits for it there, also when it began before this start
        return;
    }
    vwAppOptions.pushView(link.isEmpty() ? u"AppOptionsViewMVC"_s : u"ClassLinkView"_s);
    // Comes after pushView() because the link goes to the active view; an empty link is dropped at
    // once.
    takeLink(link);
}

void IpadVC::launchSession(const Record& session)
{
    m_services.alert.setCurrView({});
    vwAppOptions.pushView(u"VirtualClassView"_s, session);
}

// The first active interface decides.
void IpadVC::checkInterfaces()
{
    bool isAnyKnown = false;
    for (const NetworkInterface& one : m_platform.device.interfaces()) {
        if (!isWifi(one.name) && !isMobile(one.name))
            continue;
        isAnyKnown = true;
        isNetConnected = true;
        if (one.active) {
            hasWiFi = hasWiFi || isWifi(one.name);
            return;
        }
    }
    // With no interface of a known name nothing can be concluded, so both flags keep their values.
    if (!isAnyKnown)
        return;
    // Reached when known interfaces exist but none is active. With en0 and pdp_ip0 both inactive,
    // the loop has set isNetConnected to true, and this takes it back.
    hasWiFi = false;
    isNetConnected = false;
    m_services.alert.showNotice(m_services.textOf(u"DVInternetDisConnected"_s));
}

void IpadVC::askPublicAddress()
{
    m_addressCall = m_platform.http.send({HttpRequest::Get, QUrl(m_services.paths.strChkPubIPUrl())},
                                         [this](const HttpReply& reply) { hearPublicAddress(reply); });
}

void IpadVC::hearPublicAddress(const HttpReply& reply)
{
    if (reply.ok()) {
        m_services.addresses.SetPubIP(QString::fromUtf8(reply.body).trimmed());
        m_services.addresses.SetUserId(u"0"_s);
    } else if (m_addressRetries < maxAddressRetries) {
        ++m_addressRetries;
        m_addressPause = m_platform.scheduler.after(1s, [this] { askPublicAddress(); });
    }
}

// A failed or unreadable reply offers nothing. Otherwise "upd" must hold "t" and its "v" must
// differ from both version names: "1.3" opens the pop-up in a program that is "1.2" by both, and
// so would "1.1". A "t" in "impupd" makes the offer mandatory.
void IpadVC::checkVersion(const HttpReply& reply)
{
    const auto document = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
    if (!document)
        return;
    const XmlNode offer = document->descendant("upd");
    const QString offered = offer.attribute("v");
    // A school names the version, or the very package that it wants on its tablets.
    if (offer.text() == "t"_L1 && offered != version() && offered != QCoreApplication::applicationVersion())
        update.offer(version(), offered, document->descendant("impupd").text() == "t"_L1);
}

void IpadVC::install()
{
    const bool isAndroid = m_services.device.GetOSType() == "android"_L1;
    m_platform.system.openInBrowser(isAndroid ? m_services.paths.strGooglePlayAppUrl()
                                              : m_services.paths.strAppleStoreAppUrl());
    if (!isAndroid)
        return;
    // close() and not cancel(), which would leave a mandatory offer open. On other systems the
    // pop-up stays and the program runs on.
    update.close();
    m_platform.system.quit();
}

// The way back from a social network's login page carries a token. It is no class link, and no screen may
// show it.
bool IpadVC::isSignIn(const QString& argument) const
{
    return argument.startsWith(signInScheme(m_services.paths) + "://"_L1);
}

void IpadVC::takeLink(const QString& argument)
{
    const NavigatorView* const view = vwAppOptions.activeView();
    if (argument.isEmpty() || isSignIn(argument) || !view)
        return;
    // The screen's type decides whether it takes links; for any other the cast gives null and the
    // user gets a notice instead.
    if (auto* const screen = dynamic_cast<LinkTaker*>(view->component()))
        screen->invokeAppHandler(linkIn(argument));
    else
        m_services.alert.showNotice(m_services.textOf(u"linkInClass"_s));
}

/*
 * Builds the web addresses from the settings and passes those meant for credentials through
 * secured() on their way out. The members keep each address as configured; the change to https
 * happens at every call of a getter, so setHTTPS counts from the next call on.
 */
#include "shell/pathutilty.h"

#include "device/settings.h"
#include "shell/addresses.h"

#include <QHostAddress>
#include <QUrl>

using namespace Qt::StringLiterals;

PathUtilty::PathUtilty(const Settings& settings)
    : m_restApi(addresses::web(settings, u"restApi"_s, u"/RestService.ashx"_s)),
      m_classroomConfig(
          addresses::web(settings, u"classroomConfiguration"_s, u"/kestoext/DevVCconfigssl.xml"_s)),
      m_cameraSettings(addresses::web(settings, u"cameraSettings"_s, u"/kestoext/CamSettings.xml"_s)),
      m_timeUpdate(addresses::web(settings, u"timeUpdate"_s, u"/kestoext/timeupdation.aspx"_s)),
      m_publicAddress(addresses::web(settings, u"publicAddress"_s, u"/publicip"_s)),
      m_appUpdate(addresses::web(settings, u"appUpdate"_s, u"/update.xml"_s)),
      m_appleStore(addresses::web(settings, u"appleStore"_s, u"/app/ios"_s)),
      m_googlePlay(u"market://details?id="_s + settings.text(u"androidApp"_s, u"example.classroom"_s)),
      m_socialId(settings.text(u"socialLoginId"_s)), m_socialDialog(settings.text(u"socialDialog"_s)),
      m_socialProfile(settings.text(u"socialProfile"_s)), m_https(!settings.flag(u"plainHttp"_s))
{
    // Compares the configured address with the one that will be asked, so the message appears only
    // when secured() has changed something.
    if (const QString asked = strIPadRestAPIUrl(); asked != m_restApi)
        qInfo("%s is asked at %s, since passwords go there; the setting plainHttp=1 does without encryption",
              qPrintable(m_restApi), qPrintable(asked));
}

QString PathUtilty::secured(const QString& address) const
{
    QUrl url(address);
    // QUrl gives the scheme in lower case, so "HTTP" is caught too. An empty address has no scheme
    // and comes back empty.
    if (!m_https || url.scheme() != "http"_L1)
        return address;
    // No name is looked up here: a host name other than localhost makes a null QHostAddress, which
    // is not loopback.
    if (url.host() == "localhost"_L1 || QHostAddress(url.host()).isLoopback())
        return address;
    // An explicit port stays: with 8080 in the setting, the server must speak TLS on 8080.
    url.setScheme(u"https"_s);
    return url.toString();
}

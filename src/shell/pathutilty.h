#pragma once

#include <QString>

class Settings;

// The addresses of everything on the web that the program asks. A setting of the same name replaces any.
class PathUtilty
{
public:
    explicit PathUtilty(const Settings& settings);

    QString strIPadRestAPIUrl() const { return secured(m_restApi); }
    QString strVCConfigXmlUrl() const { return secured(m_classroomConfig); }
    QString strCamSettingsXmlUrl() const { return secured(m_cameraSettings); }
    QString strTimeUpdationUrl() const { return secured(m_timeUpdate); }
    const QString& strChkPubIPUrl() const { return m_publicAddress; }
    const QString& strChkAppUpdateXmlUrl() const { return m_appUpdate; }
    const QString& strAppleStoreAppUrl() const { return m_appleStore; }
    const QString& strGooglePlayAppUrl() const { return m_googlePlay; }
    const QString& strFBId() const { return m_socialId; }
    // Where the social network shows its login page and tells a user's profile; empty when there is none.
    QString strSocialDialogUrl() const { return secured(m_socialDialog); }
    QString strSocialProfileUrl() const { return secured(m_socialProfile); }

    // Passwords and tokens go to the first four and to the social network. While this is on, only a server on
    // this very machine may be asked without encryption. On from the start unless the setting "plainHttp"
    // is 1; nobody switches it later yet.
    void setHTTPS(bool on) { m_https = on; }

private:
    QString secured(const QString& address) const;

    QString m_restApi, m_classroomConfig, m_cameraSettings, m_timeUpdate;
    QString m_publicAddress, m_appUpdate, m_appleStore, m_googlePlay, m_socialId;
    QString m_socialDialog, m_socialProfile;
    bool m_https;
};

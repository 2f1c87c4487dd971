#pragma once

#include <QString>

class Settings;

// What a class is told about its hosts and switches: by the settings, until `classroom` has read the
// classroom configuration and puts it here as one value.
class ConfigurationFields
{
public:
    explicit ConfigurationFields(const Settings& settings);

    QString ContentAPIBasePath;                  // content library
    QString pollApiBasePath;                     // polls
    QString tavloAPIPath;                        // the operator's API
    QString ConversionAPI;                       // conversion of uploaded documents
    QString orgSessionsBucket;                   // media of the organisation
    QString tavloSessionsBucket;                 // media of the operator
    QString ssServerIndex = QStringLiteral("2"); // "2": screen share plays on the streaming connection

    void setProtocol(const QString& scheme) { m_scheme = scheme; }
    const QString& getProtocol() const { return m_scheme; } // "http://" or "https://"
    void SetPptImgWH(const QString& ending) { m_slideEnding = ending; }
    const QString& GetPptImgWH() const { return m_slideEnding; } // of the names of slide pictures

    // Bases that end in "/". The first two take the place of known hosts in the paths of slides and
    // documents, the next two are where the pages of documents lie.
    void setomw(const QString& base) { m_omw = base; }
    const QString& getomw() const { return m_omw; }
    void setmw(const QString& base) { m_mw = base; }
    const QString& getmw() const { return m_mw; }
    void setnsw(const QString& base) { m_nsw = base; }
    const QString& getnsw() const { return m_nsw; }
    void setonsw(const QString& base) { m_onsw = base; }
    const QString& getonsw() const { return m_onsw; }
    QString oscw, osw, sw, scw; // further bases of the configuration

    // Servers.
    QString D2FMSIP; // the second main server, for when the first one is lost
    void setStrmSChnge(bool allowed) { m_streamingServerMayChange = allowed; }
    bool getStrmSChnge() const { return m_streamingServerMayChange; }
    void setTxtLogs(bool on) { m_textLogs = on; }
    bool getTxtLogs() const { return m_textLogs; }

    // What may be published.
    int cpUserCount = 2; // with so few people the publisher takes the lowest bit rate
    int cpLowRangeKbps = 80;
    bool isSixteenNine = false;
    static constexpr bool getIsHD() { return false; }
    void setH264Publish(bool on) { m_h264 = on; }
    bool getH264Publish() const { return m_h264; }
    void setIsCtrlPubApply(bool on) { m_bitRateControl = on; }
    bool getIsCtrlPubApply() const { return m_bitRateControl; }

private:
    QString m_scheme = QStringLiteral("http://");
    QString m_slideEnding = QStringLiteral("_960,720.jpg");
    QString m_omw, m_mw, m_nsw, m_onsw;
    bool m_streamingServerMayChange = true;
    bool m_textLogs = false;
    bool m_h264 = true, m_bitRateControl = false;
};

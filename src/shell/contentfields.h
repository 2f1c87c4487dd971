#pragma once

#include "base/value.h"

class Settings;

// Where the content of a class comes from. The classroom configuration replaces the built-in addresses at the
// start of every class.
class ContentFields
{
public:
    QString ContentAPIBasePath;                  // content library
    QString pollApiBasePath;                     // polls
    QString tavloAPIPath;                        // the operator's API
    QString ConversionAPI;                       // conversion of uploaded documents
    QString orgSessionsBucket;                   // media of the organisation
    QString tavloSessionsBucket;                 // media of the operator
    QString ssServerIndex = QStringLiteral("2"); // "2": screen share plays on the streaming connection
    QString serverInfoKey;                       // of the screen-share server in use
    Record dicServerInfo;                        // screen-share servers by key, each with its address "wip"
    QString FocusChild = QStringLiteral("wb");   // the input of the whiteboard that has the keyboard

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

protected:
    explicit ContentFields(const Settings& settings);

private:
    QString m_scheme = QStringLiteral("http://");
    QString m_slideEnding = QStringLiteral("_960,720.jpg");
    QString m_omw, m_mw, m_nsw, m_onsw;
};

#pragma once

#include "entry/namestore.h"
#include "entry/restrequest.h"

struct LinkAnswer;

// Raised on the application for the rows of the class list.
struct ShowLaunchButton // joined
{
    static constexpr auto name = "showLaunchButton";
};
struct EnableJoinButton // not joined
{
    static constexpr auto name = "enableJoinButton";
};

// The requests that the class-list screen hands to its service.
class SessionListVO
{
public:
    void SetSessionListObj(const Record& request) { m_list = request; } // ud, sn, un, ot, si
    const Record& GetSessionListObj() const { return m_list; }
    // ud, ot, sn, sc, isp, sessionTitle, isr, cu
    void SetLaunchClassObj(const Record& request) { m_launch = request; }
    const Record& GetLaunchClassObj() const { return m_launch; }
    void SetJoinClassObject(const Record& request) { m_join = request; }
    const Record& GetJoinClassObject() const { return m_join; }

private:
    Record m_list, m_launch, m_join;
};

// The signed-in user's classes, page by page; joins and launches one of them.
class SessionListProxy : public Proxy
{
public:
    static constexpr auto NAME = "SessionListProxy";
    static constexpr int pageSize = 10;
    enum Tab { Live, Past };
    using Rows = std::vector<Record>;

    explicit SessionListProxy(const EntryHost& host);

    void initiateClasslistService(const SessionListVO& vo, Tab tab);
    void JoinClassHandler(const SessionListVO& vo);
    void launchVCHandler(const SessionListVO& vo);
    SessionListVO& sessionListVO() { return m_vo; }

    void startAnew();                  // the screen opens
    void showTab(Tab tab);             // with the page that it showed last, if any
    void takeUser(const Record& user); // who has signed in
    void forgetUser();                 // he signed out
    void dropPage() { arrColSession.clear(); }
    bool isLoading() const { return m_page.active(); }

    Rows arrColSession; // the page on show
    struct Page
    {
        Rows rows;
        int start = 0;
        int total = 0; // classes on all pages
    };
    Page cachedPage[2]; // the last one of each tab
    int strtIndx = 0;   // of the page's first class, from 0
    Tab selectedBtnIndex = Live;
    int iNumClasses = 0;
    QString strListCount;   // " (11 - 20 of 25)"
    QString txtValidClsURL; // typed into the pop-up and led into a class; offered again

    // Why the running request goes out. A failed one puts the page back where it was.
    enum class Purpose { Open, Refresh, PreviousPage, NextPage };
    Purpose purpose = Purpose::Open;

private:
    void hearPage(const XmlNode& root, const QString& ot);
    void noClasses();
    void markJoined(const QString& sessionCode);
    void pageFailed(const QString& text, bool later);
    void hearLaunch(const XmlNode& root, bool permanent);
    void hearPermanent(const LinkAnswer& answer);
    void enter(const XmlNode& rc);
    void readFlashvars(const XmlNode& rc);
    void launchFailed(const char* key);

    const EntryHost& m_host;
    NameStore m_names;
    SessionListVO m_vo;
    RestRequest m_page, m_join, m_launchCall;
    Timer m_report;
    Timer m_reader;
};

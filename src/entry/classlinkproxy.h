#pragma once

#include "entry/namestore.h"
#include "entry/restrequest.h"

// The link that the user typed or that the system handed over.
struct ClassLinkVO
{
    QString classLinkURL;   // stays after a class, so that the screen shows it again
    bool isAppInvk = false; // handed over by the system: submitted as soon as the screen is ready
};

// Turns a class link into the session record of the class, or into the reason why there is none.
class ClassLinkProxy : public Proxy
{
public:
    static constexpr auto NAME = "ClassLinkProxy";
    explicit ClassLinkProxy(const EntryHost& host);

    void initiateLoginService(const ClassLinkVO& vo);
    void reAttemptParmaResolveUrlService(); // the permanent link once more, for the wait screen
    void removeResolveUrlService();         // nobody waits for it any longer
    void dropClass();                       // nobody enters the class that was found
    void callClsLinkVwAddAttendee();        // registers the user who typed his name

    // The user has typed his name. False when no class waits for one.
    bool takeName(const QString& name);
    bool mustRegister() const { return strCallAddAttendee != u"n"; }
    void enterHeldClass();

    ClassLinkVO vo;
    std::optional<Record> objClsLnkXml; // read, but not entered yet
    QString strCallAddAttendee;

private:
    void resolve(const RestRequest::Fields& form, bool again);
    void hearResolved(const XmlNode& root, bool again);
    void hearOtherRefusal(const XmlNode& root, bool again);
    void readClass(const XmlNode& rc, bool again);
    void enter(bool again);
    void fail(const char* text) const;

    const EntryHost& m_host;
    NameStore m_names;
    RestRequest m_resolution;
    RestRequest m_registration;
    Timer m_reader; // waits for the streaming server's address, then for the screen
    Timer m_tryAgain;
};

#pragma once

#include "entry/namestore.h"
#include "entry/restrequest.h"

struct LinkAnswer;

// A class link typed over the class list: the signed-in user enters that class without leaving the list
// first.
class ClsLinkPopUp : public QObject
{
    Q_OBJECT
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
    Q_PROPERTY(bool busy MEMBER m_busy NOTIFY changed)
    Q_PROPERTY(QString link MEMBER m_link NOTIFY changed)
    Q_PROPERTY(QString error MEMBER m_error NOTIFY changed)
public:
    explicit ClsLinkPopUp(const EntryHost& host);

    void fillClsLink(const Record& user);
    void follow(const QString& link); // that came from outside
    bool isOpen() const { return m_open; }
    bool isBusy() const { return m_busy; } // still true between its closing and the class
    Q_INVOKABLE void submit();
    Q_INVOKABLE void hidePopUp(); // every step still pending ends with it

    QString strParmaHeading, strParmaContent, strParmaUrl; // for the wait screen

signals:
    void changed();
    void clsPopUpToParmaVw();
    void recordingFound(const QString& id);
    void entered(const Record& session);

private:
    void hearResolved(const XmlNode& root);
    void readClass(const XmlNode& rc);
    void registerUser();
    void enter();
    void fail(const QString& message);
    QString reasonOf(const LinkAnswer& answer, const XmlNode& root) const;
    QString& validLink() const;

    const EntryHost& m_host;
    NameStore m_names;
    RestRequest m_request;
    Timer m_step;
    Record m_user;
    Record m_session;
    bool m_open = false;
    bool m_busy = false;
    QString m_link;
    QString m_submitted;
    QString m_error;
};

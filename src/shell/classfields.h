#pragma once

#include "base/value.h"

#include <limits>

// Who the user is, which class it is, and what he may do there.
class ClassFields
{
public:
    int UserID = 0; // of the account after sign-in, then the one that the media server gave
    QString UserName;
    // "p" presenter, "a" attendee. A session record may bring "presenter" until the connect record is built,
    // so ask isPresenter().
    void setUserType(const QString& type) { m_userType = type.toLower(); }
    const QString& UserType() const { return m_userType; }
    bool isPresenter() const { return m_userType == u"p" || m_userType == u"presenter"; }
    QString UserCode;
    int staticId = 0;
    QString AccountNo;
    QString UserGroupID; // "-1": in no group
    QString UserGroupName;
    QString UserGroupType; // "gl": leads the group
    void setIPadOSUser(bool present) { m_iosUser = present; }
    bool getIPadOSUser() const { return m_iosUser; } // somebody on iOS is in the class
    quint32 defaultUserColor = 0;

    // The record of the class that is being entered; empty while there is none.
    void SetDataObj(const Record& session);
    const Record& GetDataObj() const { return m_session; }
    QString SessionID;
    double SessionTime = std::numeric_limits<double>::quiet_NaN();      // ms since the start; negative: to it
    double SessionTotalTime = std::numeric_limits<double>::quiet_NaN(); // s
    int sessionExtensionLimit = 60;                                     // min
    bool IsSessionOn = false;
    double alertValue = 0; // s before the end
    bool isDisConnSilently = false;
    bool showControlAcceptComp = false; // an attendee is asked before he gets video control
    bool IsLatencyBtnClicked = false;
    double LatencyValue = 0; // ms

    bool HasVideoControl = false;
    bool HasAudioControl = false;
    void SaveBlockStatus(const QString& status) { m_blockStatus = status; }
    const QString& GetBlockStatus() const { return m_blockStatus; } // "blocked", "unblock" or empty

private:
    QString m_userType = QStringLiteral("p");
    bool m_iosUser = false;
    Record m_session;
    QString m_blockStatus;
};

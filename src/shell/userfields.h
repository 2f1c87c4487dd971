#pragma once

#include "base/value.h"

// Who the user is. His account says it first, then the record of the class that he enters, then the media
// server. None of them writes a field: each tells what it knows by one of the calls.
class UserFields
{
public:
    void signedIn(int userId); // in a class the id that the media server gave stays
    void signedOut() { UserID = 0; }
    // The record of the class that is being entered; empty while there is none.
    void SetDataObj(const Record& session);
    const Record& GetDataObj() const { return m_session; }
    void joinedAs(const Record& user); // the server's record of him

    int UserID = 0;
    QString UserName;
    // "p" presenter, "a" attendee. A session record may bring "presenter" until the connect record is built,
    // so ask isPresenter().
    void setUserType(const QString& type) { m_userType = type.toLower(); }
    const QString& UserType() const { return m_userType; }
    bool isPresenter() const { return m_userType == u"p" || m_userType == u"presenter"; }
    QString UserCode;
    QString UserGroupID; // "-1": in no group
    QString UserGroupName;
    QString UserGroupType; // "gl": leads the group
    quint32 defaultUserColor = 0;

private:
    QString m_userType = QStringLiteral("p");
    Record m_session;
};

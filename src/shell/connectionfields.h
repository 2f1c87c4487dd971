#pragma once

#include "base/value.h"

class LocalStore;
namespace rtmp {
class Connection;
}

// Which class it is and how it is reached. Written by `classroom`. Fields that are written and read under two
// names keep both, here as in the other parts of the session state.
class ConnectionFields
{
public:
    // Set once a connection is confirmed and cleared before it goes. Everybody else reaches the connections
    // only through here and looks before each use whether they are connected.
    rtmp::Connection* FMSConnection = nullptr;  // calls and shared objects
    rtmp::Connection* SFMSConnection = nullptr; // cameras and voices
    LocalStore* localSessionInfo = nullptr;     // "VC_iPadVc": ids to come back with, volume choice

    QString SFMSIP = QStringLiteral("0"); // the streaming server in use
    QString DIP = QStringLiteral("0");    // its domain address
    QString DFMSIP = QStringLiteral("0"); // the main server
    QString poolName = QStringLiteral("CPool1");
    void setSPoolName(const QString& pool) { m_streamingPool = pool; }
    const QString& getSPoolName() const { return m_streamingPool; }
    QString serverInfoKey; // of the screen-share server in use
    Record dicServerInfo;  // screen-share servers by key, each with its address "wip"

    QString SessionID;
    int staticId = 0; // of the user, in the record of the class
    QString AccountNo;
    bool showControlAcceptComp = false; // an attendee is asked before he gets video control
    double alertValue = 0;              // s before the end
    bool IsLatencyBtnClicked = false;
    bool isDisConnSilently = false;

protected:
    void forgetConnections(); // closes nothing: each belongs to somebody

private:
    QString m_streamingPool = QStringLiteral("SPool1");
};

#pragma once

#include <QHash>
#include <QSet>
#include <QString>

class LocalStore;
class P2PConnection;
namespace rtmp {
class Connection;
}

// How the class is reached. Fields that are written and read under two names keep both, here as in the
// other parts of the session state.
class ConnectionFields
{
public:
    // Set once a connection is confirmed and cleared by its owner before it goes. Everybody else reaches the
    // connections only through here and looks before each use whether they are connected.
    rtmp::Connection* FMSConnection = nullptr;  // calls and shared objects
    rtmp::Connection* SFMSConnection = nullptr; // cameras and voices
    ::P2PConnection* P2PConnection = nullptr;
    LocalStore* localSessionInfo = nullptr; // "VC_iPadVc": ids to come back with, volume choice

    QString SFMSIP = QStringLiteral("0");  // the streaming server in use
    QString DIP = QStringLiteral("0");     // its domain address
    QString DFMSIP = QStringLiteral("0");  // the main server
    QString D2FMSIP;                       // the second main server, for when the first one is lost
    QString SFMSVal = QStringLiteral("0"); // the streaming server's id
    QString poolName = QStringLiteral("CPool1");

    void setSPoolName(const QString& pool) { m_streamingPool = pool; }
    const QString& getSPoolName() const { return m_streamingPool; }
    // The streaming server's address as it tells it itself.
    void setStreamingServerIP(const QString& address) { m_streamingServer = address; }
    const QString& getStreamingServerIP() const { return m_streamingServer; }
    // The same, when it was not the one that we had asked for.
    void setFstStrmServerIP(const QString& address) { m_firstStreamingServer = address; }
    const QString& getFstStrmServerIP() const { return m_firstStreamingServer; }
    void setRTMPE(bool encrypted) { m_encrypted = encrypted; }
    bool getRTMPE() const { return m_encrypted; }
    void setStrmSChnge(bool allowed) { m_streamingServerMayChange = allowed; }
    bool getStrmSChnge() const { return m_streamingServerMayChange; }
    void setTxtLogs(bool on) { m_textLogs = on; }
    bool getTxtLogs() const { return m_textLogs; }
    void setUserIP(const QString& address) { m_userAddress = address; }
    const QString& getUserIP() const { return m_userAddress; }

    // Peer to peer: 0 not decided yet, 1 not used, 2 in the group.
    int UserP2PStatus = 0;
    bool P2PSlotAvilability = false;     // the own streams go through the group
    QSet<QString> p2pNeighborCollection; // group addresses
    void setUserP2pConcStatus(int status) { m_peerConnection = status; }
    int getUserP2pConcStatus() const { return m_peerConnection; }
    void setUserNetGroupStatus(int status) { m_peerGroup = status; }
    int getUserNetGroupStatus() const { return m_peerGroup; }
    void setNetGroupId(const QString& id) { m_groupId = id; }
    const QString& getNetGroupId() const { return m_groupId; }
    void setGroupSpec(const QString& specifier) { m_groupSpecifier = specifier; }
    const QString& getGroupSpec() const { return m_groupSpecifier; }

protected:
    void forgetConnections(); // closes nothing: each belongs to somebody

private:
    QString m_streamingPool = QStringLiteral("SPool1");
    QString m_streamingServer;
    QString m_firstStreamingServer;
    bool m_encrypted = false;
    bool m_streamingServerMayChange = true;
    bool m_textLogs = false;
    QString m_userAddress;
    int m_peerConnection = 0;
    int m_peerGroup = 0;
    QString m_groupId;
    QString m_groupSpecifier;
};

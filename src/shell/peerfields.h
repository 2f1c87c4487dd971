#pragma once

#include <QSet>
#include <QString>

class P2PConnection;

// The peer-to-peer group of a class, over which streams could travel without the servers. Written by
// `session`, which makes none yet (session/p2pconnection.h).
class PeerFields
{
public:
    ::P2PConnection* P2PConnection = nullptr;
    int UserP2PStatus = 0;               // 0 not decided yet, 1 not used, 2 in the group
    bool P2PSlotAvilability = false;     // the own streams go through the group
    QSet<QString> p2pNeighborCollection; // group addresses
    void setUserP2pConcStatus(int status) { m_connection = status; }
    int getUserP2pConcStatus() const { return m_connection; }
    void setUserNetGroupStatus(int status) { m_group = status; }
    int getUserNetGroupStatus() const { return m_group; }
    void setNetGroupId(const QString& id) { m_id = id; }
    const QString& getNetGroupId() const { return m_id; }
    void setGroupSpec(const QString& specifier) { m_specifier = specifier; }
    const QString& getGroupSpec() const { return m_specifier; }

protected:
    void forgetPeers();

private:
    int m_connection = 0;
    int m_group = 0;
    QString m_id;
    QString m_specifier;
};

#pragma once

#include <QString>
#include <limits>

// What the media servers tell of the class, and what the user may do there. Written by `session`.
class ClassFields
{
public:
    double SessionTime = std::numeric_limits<double>::quiet_NaN();      // ms since the start; negative: to it
    double SessionTotalTime = std::numeric_limits<double>::quiet_NaN(); // s
    int sessionExtensionLimit = 60;                                     // min
    bool IsSessionOn = false;
    void setIPadOSUser(bool present) { m_iosUser = present; }
    bool getIPadOSUser() const { return m_iosUser; } // somebody on iOS is in the class

    bool HasVideoControl = false;
    bool HasAudioControl = false;
    void SaveBlockStatus(const QString& status) { m_blockStatus = status; }
    const QString& GetBlockStatus() const { return m_blockStatus; } // "blocked", "unblock" or empty
    bool isBlocked() const { return m_blockStatus == QLatin1StringView("blocked"); }
    bool AutoAdjustVolume = false;
    QString logMark; // stands for the user where others can read it

    // The line.
    double LatencyValue = 0; // ms
    void setIsUpBwSet(bool measured) { m_uploadMeasured = measured; }
    bool getIsUpBwSet() const { return m_uploadMeasured; }
    void setUserIP(const QString& address) { m_userAddress = address; }
    const QString& getUserIP() const { return m_userAddress; }
    QString SFMSVal = QStringLiteral("0"); // the streaming server's id
    // The streaming server's address as it tells it itself.
    void setStreamingServerIP(const QString& address) { m_streamingServer = address; }
    const QString& getStreamingServerIP() const { return m_streamingServer; }
    // The same, when it was not the one that we had asked for.
    void setFstStrmServerIP(const QString& address) { m_firstStreamingServer = address; }
    const QString& getFstStrmServerIP() const { return m_firstStreamingServer; }

private:
    bool m_iosUser = false;
    QString m_blockStatus;
    bool m_uploadMeasured = false;
    QString m_userAddress;
    QString m_streamingServer;
    QString m_firstStreamingServer;
};

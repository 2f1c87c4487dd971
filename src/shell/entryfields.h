#pragma once

#include <QString>

// What the screens before a class tell each other, and the class about its link. Written by `entry`.
class EntryFields
{
public:
    void SetIsClsLinkOpen(bool open) { m_linkOpen = open; }
    bool GetIsClsLinkOpen() const { return m_linkOpen; } // nobody asks yet
    void setLgnName(const QString& name) { m_loginName = name; }
    const QString& getLgnName() const { return m_loginName; }
    void setRTMPE(bool encrypted) { m_encrypted = encrypted; }
    bool getRTMPE() const { return m_encrypted; }

    // A permanent link waits until its class goes live; the wait screen resolves it again and again.
    static constexpr int getParmaTimeTick() { return 120000; } // ms between two tries
    void setParmaClass(bool permanent) { m_permanent = permanent; }
    bool getParmaClass() const { return m_permanent; }
    void setClsLnkParmaURL(const QString& link) { m_permanentLink = link; }
    const QString& getClsLnkParmaURL() const { return m_permanentLink; }
    void setIsReaatemptParma(bool again) { m_resolvingAgain = again; }
    bool getIsReaatemptParma() const { return m_resolvingAgain; }
    // The last try gave a class that cannot be entered from here; the class-link screen says so.
    void setIsReaatemptParmaWl(bool refused) { m_notAccessible = refused; }
    bool getIsReaatemptParmaWl() const { return m_notAccessible; }

private:
    bool m_linkOpen = false;
    QString m_loginName;
    bool m_encrypted = false;
    bool m_permanent = false;
    QString m_permanentLink;
    bool m_resolvingAgain = false;
    bool m_notAccessible = false;
};

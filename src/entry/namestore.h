#pragma once

#include "entry/entryhost.h"

// The names under which this device's users entered their classes, and the ids that class links gave them.
// Where the service knows nobody by an id of his own, a name counts only for whoever used the device then.
class NameStore
{
public:
    explicit NameStore(const EntryHost& host)
        : m_host(host), m_store(host.platform.stores.open(QStringLiteral("userNameSo")))
    {}

    QString name(const Record& session) const; // empty when none is remembered
    void rememberName(const Record& session, const QString& name);
    // Whoever has entered this class before keeps his name. All guests share what is remembered, so that each
    // has the name that he has just told.
    void settleName(Record& session, bool isGuest);

    QString attendeeId(const QString& sessionId) const; // "0" when none is remembered
    bool hasAttendeeId(const QString& sessionId) const;
    void rememberAttendeeId(const QString& sessionId, const QString& id);

private:
    QString user() const;

    const EntryHost& m_host;
    LocalStore& m_store;
};

#pragma once

#include "device/stores.h"

// The names under which this device's users entered their classes, and the ids that class links gave them.
class NameStore
{
public:
    explicit NameStore(Stores& stores) : m_store(stores.open(QStringLiteral("userNameSo"))) {}

    QString name(const Record& session) const; // empty when none is remembered
    void rememberName(const Record& session, const QString& name);
    // Whoever has entered this class before keeps his name. All guests share what is remembered, so that each
    // has the name that he has just told.
    void settleName(Record& session, bool isGuest);

    QString attendeeId(const QString& sessionId) const; // "0" when none is remembered
    bool hasAttendeeId(const QString& sessionId) const;
    void rememberAttendeeId(const QString& sessionId, const QString& id);

private:
    LocalStore& m_store;
};

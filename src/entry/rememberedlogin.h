#pragma once

#include "device/stores.h"

// The login of a user who asked to be remembered, in the device's protected store.
class RememberedLogin
{
public:
    explicit RememberedLogin(Stores& stores) : m_store(stores.secret(QStringLiteral("loginData_iPad"))) {}

    bool isPresent() const;
    bool isSignedIn() const; // else the user has signed out, and only the user name helps
    QString userName() const { return m_store.value(QStringLiteral("un")).toText(); }
    Record user() const { return m_store.value(QStringLiteral("obj")).toRecord(); }

    void remember(const QString& userName, const Record& user);
    void signOut();
    void forget() { m_store.clear(); }

private:
    LocalStore& m_store;
};

#pragma once

#include "base/value.h"

#include <functional>
#include <memory>

// A named local store of keys and values. Every change is written through at once; the folder is left out of
// backups. Values: text, numbers, flags, lists and records of these.
class LocalStore
{
public:
    virtual ~LocalStore() = default;
    virtual Value value(const QString& key) const = 0; // undefined when absent
    virtual void set(const QString& key, const Value& value) = 0;
    virtual void remove(const QString& key) = 0;
    virtual void clear() = 0;
    virtual QStringList keys() const = 0;
};

class Stores
{
public:
    virtual ~Stores() = default;
    virtual LocalStore&
    open(const QString& name) = 0; // the same object for the same name, for the program's life
    virtual LocalStore& secret(const QString& name) = 0; // the same, encrypted; for passwords and tokens
};

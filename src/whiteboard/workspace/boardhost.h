#pragma once

#include "rtmp/sharedobject.h"

#include <chrono>

// What a board needs of the class that it belongs to: the way to the others, and who this user is there.
class BoardHost
{
public:
    virtual ~BoardHost() = default;

    virtual bool isConnected() const = 0;
    virtual bool isReceiving() const { return false; }                        // something that takes its time
    virtual void call(const QString& method, const ValueList& arguments) = 0; // dropped without connection
    virtual std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) = 0; // persistent

    virtual QString userId() const = 0;
    // How long the class had been on when this user came in, as the server counts; negative before it.
    virtual std::chrono::milliseconds classTimeAtJoin() const = 0;
    virtual bool HasWrittingControl() const = 0;
    virtual QString nameOf(const QString& userId) const = 0; // null for who is not in the class

    // A line for the usage statistics. That of a tool has the name of its button where others have a number.
    virtual void writeLogs(const QString& /*code*/, const QStringList& /*fields*/) {}
    void writeLogs(int code, const QStringList& fields = {}) { writeLogs(QString::number(code), fields); }
    virtual void recordSent(qsizetype /*characters*/) {} // counted while the connection is slow
    virtual void recordReceived(qsizetype /*characters*/) {}
};

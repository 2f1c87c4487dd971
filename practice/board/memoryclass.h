#pragma once

#include "practice/board/boardstorage.h"
#include "whiteboard/workspace/boardhost.h"

namespace practice {

// A class in memory: boards of several users over one storage, on one clock. Calls take their time, so that
// users can act at the same moment.
class MemoryClass
{
public:
    MemoryClass() { write(storage.begin()); }
    void call(const QString& user, const QString& method, const ValueList& arguments)
    {
        time.post([=, this] {
            calls.push_back({method, arguments});
            write(storage.call(method, arguments, user));
        });
    }
    void write(const BoardUpdates& updates)
    {
        for (const auto& update : updates) {
            std::vector<rtmp::MemoryObjects::Write> writes;
            for (const auto& change : update.changes)
                writes.push_back({change.name, change.value, !change.kept});
            objects.set(update.object, writes);
        }
    }

    ManualScheduler time;
    rtmp::MemoryObjects objects{time};
    Habits habits;
    BoardStorage storage{habits};
    std::vector<std::pair<QString, ValueList>> calls; // as they came
};

class MemoryUser : public BoardHost
{
public:
    MemoryUser(MemoryClass& theClass, const QString& id) : m_class(theClass), m_id(id) {}

    bool isConnected() const override { return connected; }
    void call(const QString& method, const ValueList& arguments) override
    {
        if (connected && *m_line)
            m_class.call(m_id, method, arguments);
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return m_class.objects.open(name, m_line);
    }
    QString userId() const override { return m_id; }
    std::chrono::milliseconds classTimeAtJoin() const override { return m_class.time.now(); }
    bool HasWrittingControl() const override { return mayWrite; }
    QString nameOf(const QString& userId) const override { return QStringLiteral("User ") + userId; }
    void writeLogs(const QString& code, const QStringList& fields) override
    {
        logs.append(code + u' ' + fields.join(u'|'));
    }

    MemoryClass& theClass() { return m_class; }

    bool connected = true;
    // From now on nothing gets through, and nobody says so until the connection is lost and found.
    void fallSilent() { *m_line = false; }
    void newLine() { m_line = std::make_shared<bool>(true); }

    bool mayWrite = true;
    QStringList logs;

private:
    MemoryClass& m_class;
    QString m_id;
    std::shared_ptr<bool> m_line = std::make_shared<bool>(true);
};

} // namespace practice

#pragma once

#include "base/events.h"
#include "base/scheduler.h"

#include <QHash>
#include <QVariantMap>

namespace recording {

// Passes messages between two ends that know each other by name. They arrive later, one after the other; what
// nobody listens for is lost.
class LocalChannel
{
public:
    using Receiver = std::function<void(const QString& call, const QVariantMap& fields)>;
    using End = std::shared_ptr<const Receiver>; // listens as long as it lives

    explicit LocalChannel(Scheduler& scheduler) : m_scheduler(scheduler) {}

    [[nodiscard]] End open(const QString& name, Receiver receiver)
    {
        const auto end = std::make_shared<const Receiver>(std::move(receiver));
        m_ends.insert(name, end);
        return end;
    }
    void send(const QString& name, const QString& call, const QVariantMap& fields = {})
    {
        m_scheduler.post([this, life = m_life.watch(), name, call, fields] {
            if (life.expired())
                return;
            if (const End end = m_ends.value(name).lock())
                (*end)(call, fields);
            else
                m_ends.remove(name);
        });
    }

private:
    Scheduler& m_scheduler;
    QHash<QString, std::weak_ptr<const Receiver>> m_ends;
    Lifetime m_life;
};

} // namespace recording

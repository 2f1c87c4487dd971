#pragma once

#include "people/chat/chatrecord.h"
#include "people/classlink.h"

#include <QHash>

namespace people {

// One of the shared objects that bring what was said: all of it when it is opened, then each new record.
class ChatChannel
{
public:
    ChatChannel(ClassLink& link, QString name) : m_link(link), m_name(std::move(name)) {}

    void open(); // anew after each join; nothing while offline
    void close();
    bool isOpen() const { return m_object != nullptr; }

    std::function<void(const std::vector<ChatRecord>& records)> onHistory; // in the order of the server
    std::function<void(const ChatRecord&)> onRecord;
    static constexpr QLatin1String statusSlot{"status"}; // whether attendees may write
    std::function<bool(const QString& slot)> concerns = [](const QString&) { return true; }; // this user

private:
    QStringList slotsToRead(const rtmp::Sync& sync) const;
    void read(const rtmp::Sync& sync);

    ClassLink& m_link;
    const QString m_name;
    std::unique_ptr<rtmp::SharedObject> m_object;
    QHash<QString, QString> m_read; // by slot, also of connections before this one
};

} // namespace people

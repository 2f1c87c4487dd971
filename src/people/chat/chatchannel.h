#pragma once

#include "people/chat/chatrecord.h"
#include "people/classlink.h"

namespace people {

// One of the shared objects that bring what was said: all of it when it is opened, then each new record.
class ChatChannel
{
public:
    ChatChannel(ClassLink& link, QString name) : m_link(link), m_name(std::move(name)) {}

    void open(); // anew after each join; nothing while offline
    void close();
    bool isCurrent() const { return m_isCurrent; } // the history has been read

    // In the order of the server. What came after `known` has never been seen here, also not before the
    // connection was lost.
    std::function<void(std::vector<ChatRecord> records, double known)> onHistory;
    std::function<void(const ChatRecord&)> onRecord;
    std::function<bool(const QString& slot)> concerns = [](const QString&) { return true; }; // this user

private:
    void read(const rtmp::Sync& sync);

    ClassLink& m_link;
    const QString m_name;
    std::unique_ptr<rtmp::SharedObject> m_object;
    bool m_isCurrent = false;
    double m_known = -1; // not every server counts the private ones: they have 0
};

} // namespace people

#pragma once

#include "people/chat/chatchannel.h"

namespace people {

// Brings what this user says to the server, and what was said to this client. The server gives back every
// record, and with it its place among the others.
class ChatTraffic
{
public:
    explicit ChatTraffic(ClassLink& link);

    void open(); // anew after each join
    void close();
    bool createChatFso(const ChatRecord& record); // false: offline, and nothing was sent
    bool isOpen() const { return m_public.isOpen(); }

    struct History
    {
        const std::vector<ChatRecord>& records; // in the order of the server
        bool isPrivate;
    };
    std::function<void(const History&)> onHistory;
    std::function<void(const ChatRecord&)> onRecord; // also an own one

private:
    ClassLink& m_link;
    ChatChannel m_public, m_private;
};

} // namespace people

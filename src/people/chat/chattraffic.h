#pragma once

#include "people/chat/chatchannel.h"

#include <deque>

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
    void forgetSent() { m_sent.clear(); }         // the server doesn't take them

    struct History
    {
        std::vector<ChatRecord> records; // in the order of the server
        bool isPrivate;
        double known; // later ones have never been seen here, also not before the connection was lost
    };
    std::function<void(const History&)> onHistory;
    std::function<void(const ChatRecord&)> onRecord;    // also an own one
    std::function<void(const ChatRecord&)> onSentAgain; // after its history

private:
    void settle(const History& history);
    bool send(const ChatRecord& record);

    ClassLink& m_link;
    ChatChannel m_public, m_private;
    std::deque<ChatRecord> m_sent; // and not yet come back
};

} // namespace people

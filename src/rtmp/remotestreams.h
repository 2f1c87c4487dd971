#pragma once

#include "rtmp/calls.h"
#include "rtmp/stream.h"

namespace rtmp {

// The streams of one connection. Their handles outlive it and are silent then.
class RemoteStreams : public std::enable_shared_from_this<RemoteStreams>
{
public:
    RemoteStreams(std::shared_ptr<Link> link, std::shared_ptr<Calls> calls);

    std::unique_ptr<Stream> open();
    static std::unique_ptr<Stream> openNothing(); // without a connection
    void take(const MessageView& message);        // media, data and what may be several of them
    void takeStatus(quint32 stream, const Command& command);

private:
    class Handle;
    struct Place;
    void created(const std::shared_ptr<Place>& place, bool ok, const Value& result);
    void remove(const Place& place);
    std::shared_ptr<Place>* find(quint32 stream);

    std::shared_ptr<Link> m_link;
    std::shared_ptr<Calls> m_calls;
    std::vector<std::shared_ptr<Place>> m_places; // of open streams; there are few
};

} // namespace rtmp

/*
 * Runs the media streams of one connection over a shared link. Opening a stream sends
 * createStream, and until the answer brings a number the handle queues what it is told to do, then
 * sends it in order. The handle, the pending answer and the list of open streams share one Place
 * per stream, through which they learn whether the handle still exists. Incoming media and status
 * are matched by stream number and passed to the handle's callbacks, which may destroy the handle.
 */
#include "rtmp/remotestreams.h"

#include "rtmp/media.h"

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

constexpr size_t mostWaiting = 1000; // some seconds of media, for a server that is slow to make the stream

}

// What is known of a stream on both sides: the handle may go before the server has given it a number.
struct RemoteStreams::Place
{
    // Null once the handle is destroyed, so code that has called a callback must look here again
    // before it goes on.
    Handle* handle = nullptr;
    // Stays 0 until the server has made the stream. Nothing is sent or deleted under 0.
    quint32 number = 0;
};

class RemoteStreams::Handle final : public Stream
{
public:
    Handle(std::shared_ptr<Place> place, std::weak_ptr<RemoteStreams> streams)
        : m_place(std::move(place)), m_streams(std::move(streams))
    {
        m_place->handle = this;
    }
    ~Handle() override
    {
        // Cleared before anything else: if createStream is still unanswered, remove() does
        // nothing, and created() later finds no handle and deletes the stream.
        m_place->handle = nullptr;
        if (const auto streams = m_streams.lock())
            streams->remove(*m_place);
    }

    void publish(const QString& name, Publish mode) override
    {
        // Indexed by the value of Publish, so the order must be that of the enum.
        static const QString modes[] = {u"live"_s, u"record"_s, u"append"_s};
        command(u"publish"_s, {name, modes[int(mode)]});
    }
    void send(const MediaMessage& message) override
    {
        // Only media is refused at the limit, but waiting commands count towards it too. A refused
        // message is missing from the statistics as well.
        if (m_waiting.size() >= mostWaiting)
            return;
        count(message);
        whenReady([=](Link& link, quint32 number) { link.sendLive(messageView(message, number)); });
    }
    void sendData(const QString& handler, const ValueList& arguments) override
    {
        send({MediaMessage::Data, 0, writeData({handler, arguments})});
    }

    void play(const QString& name, double startSeconds) override
    {
        // Seconds go out as milliseconds: 1.5 becomes 1500, and the default -2 becomes -2000.
        command(u"play"_s, {name, startSeconds * 1000});
    }
    // Tells the server the timestamp of the last media received, or 0 if none has come.
    void pause(bool paused) override { command(u"pause"_s, {paused, double(m_time)}); }
    void seek(quint32 milliseconds) override { command(u"seek"_s, {double(milliseconds)}); }
    void setBufferLength(quint32 milliseconds) override
    {
        whenReady([=](Link& link, quint32 number) {
            link.sendControl(control::bufferLength, number, milliseconds);
        });
    }
    void receiveAudio(bool on) override { command(u"receiveAudio"_s, {on}); }
    void receiveVideo(bool on) override { command(u"receiveVideo"_s, {on}); }
    void close() override { command(u"closeStream"_s, {}); }
    Statistics statistics() const override
    {
        Statistics now = m_statistics;
        if (const auto streams = m_streams.lock())
            now.waitingBytes = quint64(streams->m_link->unsent());
        return now;
    }

    // Needs the number to be set, or each action would go straight back into the queue.
    void begin()
    {
        for (const auto& action : std::exchange(m_waiting, {}))
            whenReady(action);
    }
    void take(const MediaView& message)
    {
        count(message);
        m_time = message.timestamp;
        // A copy, because the callback may destroy this handle and the member function object with
        // it.
        const auto report = onMedia;
        if (message.kind == MediaMessage::Data) {
            takeData(message, report);
            return;
        }
        if (report)
            report(message);
    }
    void take(const Record& status)
    {
        if (const auto report = onStatus)
            report(status);
    }

private:
    using Action = std::function<void(Link&, quint32 number)>;
    // Runs the action at once when the stream has its number, else keeps it for begin(). Without a
    // connection it is dropped, not queued.
    void whenReady(const Action& action)
    {
        const auto streams = m_streams.lock();
        if (!streams)
            return;
        if (m_place->number)
            action(*streams->m_link, m_place->number);
        else
            m_waiting.push_back(action);
    }
    void command(const QString& name, const ValueList& arguments)
    {
        // The encoding is read when the command goes out, which can be later than when it was
        // given.
        whenReady([=](Link& link, quint32 number) {
            link.send(writeCommand({name, 0, nullptr, arguments}, link.encoding, number));
        });
    }
    // As it came, and read.
    void takeData(const MediaView& message, const std::function<void(const MediaView&)>& report)
    {
        // Outlives this handle. The first report may destroy it, so the place is asked before any
        // member is touched again.
        const auto place = m_place;
        if (report)
            report(message);
        if (!place->handle || !onData)
            return;
        const auto reportData = onData;
        if (const auto call = readData(message.payload))
            reportData(call->handler, call->arguments);
    }
    void count(const MediaView& message)
    {
        auto& bytes = message.kind == MediaMessage::Audio   ? m_statistics.audioBytes
                      : message.kind == MediaMessage::Video ? m_statistics.videoBytes
                                                            : m_statistics.dataBytes;
        bytes += quint64(message.payload.size());
    }

    std::shared_ptr<Place> m_place;
    std::weak_ptr<RemoteStreams> m_streams;
    std::vector<Action> m_waiting;
    Statistics m_statistics;
    quint32 m_time = 0;
};

RemoteStreams::RemoteStreams(std::shared_ptr<Link> link, std::shared_ptr<Calls> calls)
    : m_link(std::move(link)), m_calls(std::move(calls))
{}

std::unique_ptr<Stream> RemoteStreams::openNothing()
{
    return std::make_unique<Handle>(std::make_shared<Place>(), std::weak_ptr<RemoteStreams>());
}

std::unique_ptr<Stream> RemoteStreams::open()
{
    const auto place = std::make_shared<Place>();
    auto handle = std::make_unique<Handle>(place, weak_from_this());
    // The callback owns the place, so the number has somewhere to go even if the handle is gone by
    // then. It holds the connection only weakly.
    m_calls->call(u"createStream"_s, {}, [place, streams = weak_from_this()](bool ok, const Value& result) {
        if (const auto self = streams.lock())
            self->created(place, ok, result);
    });
    return handle;
}

// On a refusal the number stays 0, so the queued actions are never sent and the handle only hears
// the status. A place enters the list only while it has a handle, which is why take() can use the
// handle unchecked.
void RemoteStreams::created(const std::shared_ptr<Place>& place, bool ok, const Value& result)
{
    if (!ok) {
        if (place->handle)
            place->handle->take(result.toRecord());
        return;
    }
    place->number = quint32(result.toInt());
    if (!place->handle) {
        remove(*place);
        return;
    }
    m_places.push_back(place);
    place->handle->begin();
}

void RemoteStreams::remove(const Place& place)
{
    // No number means there is nothing to delete yet; created() does it when the answer comes.
    if (!place.number)
        return;
    m_calls->call(u"deleteStream"_s, {double(place.number)}, {});
    std::erase_if(m_places, [&](const auto& other) { return other.get() == &place; });
}

// The pointer leads into m_places and holds only until that list changes, as it does when a
// callback destroys a handle.
std::shared_ptr<RemoteStreams::Place>* RemoteStreams::find(quint32 stream)
{
    const auto found = std::find_if(m_places.begin(), m_places.end(),
                                    [=](const auto& place) { return place->number == stream; });
    return found == m_places.end() ? nullptr : &*found;
}

void RemoteStreams::take(const MessageView& message)
{
    // ffmpeg serves its one stream without saying which.
    const bool isNameless = message.stream == 0 && m_places.size() == 1;
    const auto* found = isNameless ? &m_places.front() : find(message.stream);
    if (!found)
        return;
    if (message.type != Message::Aggregate) {
        (*found)->handle->take(mediaView(message));
        return;
    }
    // Each part may run a callback that drops the connection object or the handle. Both are held
    // here, and the handle and link are checked again before each part.
    const auto self = shared_from_this();
    const auto place = *found;
    for (const auto& media : readAggregate(message)) {
        if (place->handle && m_link->isOpen())
            place->handle->take(media);
    }
}

void RemoteStreams::takeStatus(quint32 stream, const Command& command)
{
    // Goes by the exact number, without the exception that take() makes for stream 0.
    const auto* found = find(stream);
    if (found && !command.arguments.empty())
        (*found)->handle->take(command.arguments.front().toRecord());
}

} // namespace rtmp

/*
 * Plays the server's end of an RTMP connection on top of a Link. The state goes from New to Asked
 * when the client's connect arrives, and to Accepted when the owner calls accept(); before that,
 * messages other than the first connect are dropped. Afterwards linkReceived() sorts what comes by
 * type and hands it to the listeners of Peer, while stream numbers are given out here. Listeners
 * other than onCall run through report(), as the last step of their path, because the peer may be
 * gone when they return.
 */
#include "rtmp/peer.h"

#include "rtmp/calls.h"
#include "rtmp/media.h"
#include "rtmp/objectmessage.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace rtmp {

namespace {

// RTMP fixes the number of connect at 1, so the answer needn't look it up in the command.
constexpr double connectNumber = 1;
constexpr quint32 bandwidth = 2'500'000;

class ServerPeer final : public Peer, private Link::User
{
public:
    ServerPeer(Scheduler& scheduler, std::unique_ptr<Transport> transport)
        : m_link(Link::open(scheduler, std::move(transport), Handshake::Role::Server, *this)), m_calls(m_link)
    {}
    // The link is shared and may outlive the peer, so it has to learn that its user goes.
    ~ServerPeer() override { m_link->leave(); }

    void accept() override
    {
        // Does nothing before a connect has come, nor a second time, so the client gets one
        // success at most.
        if (m_state != State::Asked)
            return;
        m_state = State::Accepted;
        m_link->sendNumber(Message::PeerBandwidth, bandwidth);
        m_link->announceSizes();
        m_link->sendControl(control::streamBegin, 0);
        answerConnect(u"_result"_s, {{u"level"_s, u"status"_s},
                                     {u"code"_s, u"NetConnection.Connect.Success"_s},
                                     {u"description"_s, u"Connection succeeded."_s},
                                     {u"objectEncoding"_s, int(m_encoding)}});
        // Set after the answer, which is in AMF0 whatever the client asked for. From here on
        // send() and sendStatus() write in the encoding agreed on.
        m_link->encoding = m_encoding;
    }
    void refuse(const Value& application, const QString& description) override
    {
        answerConnect(u"_error"_s, {{u"level"_s, u"error"_s},
                                    {u"code"_s, u"NetConnection.Connect.Rejected"_s},
                                    {u"description"_s, description},
                                    {u"application"_s, application}});
        // Comes after the answer, since leaving ends this peer's use of the link.
        close();
    }
    void close() override { m_link->leave(); }

    void call(const QString& method, const ValueList& arguments, Connection::Answer answer) override
    {
        m_calls.call(method, arguments, std::move(answer));
    }
    void send(const ObjectMessage& message) override
    {
        m_link->send(writeObjectMessage(message, m_link->encoding));
    }

    void sendMedia(quint32 stream, const MediaView& message) override
    {
        m_link->send(messageView(message, stream));
    }
    void sendLive(quint32 stream, const MediaView& message) override
    {
        m_link->sendLive(messageView(message, stream));
    }
    void sendStatus(quint32 stream, const QString& level, const QString& code, const QString& description,
                    const Value& details) override
    {
        Record status{{u"level"_s, level}, {u"code"_s, code}, {u"description"_s, description}};
        // Without details the field is left out altogether, rather than sent as undefined.
        if (!details.isUndefined())
            status.set(u"details", details);
        // The number 0 says that no answer is expected, and null stands where a command object
        // would be.
        m_link->send(writeCommand({u"onStatus"_s, 0, nullptr, {status}}, m_link->encoding, stream));
    }
    void sendStreamBegin(quint32 stream, bool begins) override
    {
        m_link->sendControl(begins ? control::streamBegin : control::streamEnd, stream);
    }

    quint64 bytesReceived() const override { return m_link->bytesReceived(); }
    quint64 bytesSent() const override { return m_link->bytesSent(); }
    qint64 unsent() const override { return m_link->unsent(); }

private:
    enum class State { New, Asked, Accepted };

    void linkOpened() override {}
    // The one place that reports onClosed. close() only leaves the link, so an owner who closes
    // isn't told of it.
    void linkLost(const QString&) override { report(onClosed); }

    void linkReceived(const MessageView& message) override
    {
        const bool isCommand = message.type == Message::Command || message.type == Message::Command3;
        // A second connect while the first awaits its decision is ignored too, because the state
        // is no longer New.
        if (m_state != State::Accepted) {
            const auto command = isCommand ? readCommand(message) : std::nullopt;
            if (command && m_state == State::New && command->name == "connect"_L1)
                takeConnect(*command);
        } else if (isCommand) {
            if (const auto command = readCommand(message))
                take(*command, message.stream);
        } else if (message.type == Message::Object || message.type == Message::Object3) {
            if (const auto object = readObjectMessage(message))
                report(onObject, *object);
        } else if (message.type == Message::UserControl)
            takeControl(message);
        else if (isMedia(message.type) && message.type != Message::Aggregate) // which only servers send
            report(onMedia, message.stream, mediaView(message));
    }

    void takeConnect(const Command& command)
    {
        // Set before the report, because the listener may call accept() at once, and that works
        // only in this state.
        m_state = State::Asked;
        m_link->settle();
        ConnectRequest request;
        request.command = command.object.toRecord();
        request.arguments = command.arguments;
        request.address = Address::read(request.command.text(u"tcUrl"));
        // The command's own app field replaces whatever was read from the URL.
        request.address.app = request.command.text(u"app");
        // Any number but that of AMF3 falls back to AMF0.
        m_encoding = request.command.integer(u"objectEncoding") == int(Encoding::Amf3) ? Encoding::Amf3
                                                                                       : Encoding::Amf0;
        report(onConnect, request);
    }

    void answerConnect(const QString& name, const Record& info)
    {
        const Record server{{u"fmsVer"_s, u"FMS/3,5,7,7009"_s}, {u"capabilities"_s, 31}};
        m_link->send(writeCommand({name, connectNumber, server, {info}}, Encoding::Amf0));
    }

    void take(const Command& command, quint32 stream)
    {
        // Clients may leave out trailing arguments; a default Value stands in for them, so no
        // index runs past the end.
        const auto argument = [&](size_t index) {
            return index < command.arguments.size() ? command.arguments[index] : Value();
        };
        // The order of these tests matters. createStream and deleteStream are recognised before
        // the test for stream 0, else they would go to onCall when sent there. deleteStream names
        // its stream in an argument, whereas closeStream means the stream it came on. The
        // remaining names have a meaning of their own only on a stream other than 0.
        if (command.name == "createStream"_L1)
            m_calls.take(command, [this](auto&, auto&) { return double(++m_lastStream); });
        else if (command.name == "deleteStream"_L1)
            closeStream(quint32(argument(0).toInt()));
        else if (stream == 0)
            m_calls.take(command, onCall);
        else if (command.name == "closeStream"_L1)
            closeStream(stream);
        else if (command.name == "publish"_L1) {
            // Noted before the report, after which this object may no longer exist. The set holds
            // a stream once, however often it publishes or plays.
            m_busyStreams.insert(stream);
            // Any mode other than record and append counts as live.
            const QString mode = argument(1).toText();
            report(onPublish, stream, argument(0).toText(),
                   mode == "record"_L1   ? Stream::Publish::Record
                   : mode == "append"_L1 ? Stream::Publish::Append
                                         : Stream::Publish::Live);
        } else if (command.name == "play"_L1) {
            m_busyStreams.insert(stream);
            // Milliseconds become seconds: 5000 gives 5. The fallback gives -2, with which RTMP
            // asks for a live stream if there is one and a recorded one otherwise.
            report(onPlay, stream, argument(0).toText(), argument(1).toNumber(-2000) / 1000);
        } else
            report(onStreamCommand, stream, command.name, command.arguments);
    }

    void takeControl(const MessageView& message)
    {
        ByteReader in(message.payload);
        // Of the control messages only the buffer length is passed on. It takes the way of a
        // stream command, so the owner has one listener for both, and stays in milliseconds.
        if (in.u16() != control::bufferLength)
            return;
        const quint32 stream = in.u32();
        const quint32 milliseconds = in.u32();
        report(onStreamCommand, stream, u"setBufferLength"_s, ValueList{double(milliseconds)});
    }

    void closeStream(quint32 stream)
    {
        // A stream that neither publishes nor plays has nothing to close. As the number is removed
        // first, closeStream followed by deleteStream is reported once.
        if (m_busyStreams.remove(stream))
            report(onCloseStream, stream);
    }

    // The listener is copied, because it may end this object.
    template <class Function, class... Arguments>
    static void report(Function listener, const Arguments&... arguments)
    {
        // Calling an empty std::function would throw, so listeners may be left unset.
        if (listener)
            listener(arguments...);
    }

    std::shared_ptr<Link> m_link;
    // Must stay below m_link, from which it is constructed.
    Calls m_calls;
    State m_state = State::New;
    Encoding m_encoding = Encoding::Amf0;
    // Counted up before use, so the first stream is 1 and 0 stays for the connection itself.
    quint32 m_lastStream = 0;
    QSet<quint32> m_busyStreams; // that publish or play
};

} // namespace

std::unique_ptr<Peer> makePeer(Scheduler& scheduler, std::unique_ptr<Transport> transport)
{
    return std::make_unique<ServerPeer>(scheduler, std::move(transport));
}

} // namespace rtmp

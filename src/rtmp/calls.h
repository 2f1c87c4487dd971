#pragma once

#include "rtmp/connection.h"
#include "rtmp/link.h"

#include <map>

namespace rtmp {

// A call, or the answer to one.
struct Command
{
    QString name;
    double number = 0; // of the call that it answers, or that wants an answer; 0 wants none
    Value object;      // connect's record; nothing elsewhere
    ValueList arguments;
};
std::optional<Command> readCommand(const MessageView& message);
Message writeCommand(const Command& command, Encoding encoding, quint32 stream = 0);

// Calls over a link in both directions, each with the answer that belongs to it.
class Calls
{
public:
    explicit Calls(std::shared_ptr<Link> link) : m_link(std::move(link)) {}

    void call(const QString& method, const ValueList& arguments, Connection::Answer answer);
    // What came from the other side: an answer, or a call for the handler. This object may go meanwhile.
    using Handler = std::function<Value(const QString& method, const ValueList& arguments)>;
    void take(const Command& command, Handler handler);

private:
    std::shared_ptr<Link> m_link;
    std::map<double, Connection::Answer> m_answers;
    double m_lastNumber = 1; // the first is connect's
};

void answerCall(Link& link, double number, const Value& result);

} // namespace rtmp

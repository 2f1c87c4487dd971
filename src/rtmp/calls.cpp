#include "rtmp/calls.h"

using namespace Qt::StringLiterals;

namespace rtmp {

std::optional<Command> readCommand(const MessageView& message)
{
    ByteReader in(message.payload);
    if (message.type == Message::Command3)
        in.u8(); // says that AMF 0 follows
    AmfReader amf(message.payload.size());
    Command command;
    const Value name = amf.read(in);
    command.number = amf.read(in).toNumber();
    if (in.failed() || !name.holds<QString>())
        return {};
    command.name = name.toText();
    if (in.left() > 0)
        command.object = amf.read(in);
    command.arguments = amf.readAll(in);
    if (in.failed())
        return {};
    return command;
}

Message writeCommand(const Command& command, Encoding encoding, quint32 stream)
{
    const bool isAmf3 = encoding == Encoding::Amf3;
    Message message{isAmf3 ? Message::Command3 : Message::Command, stream};
    if (isAmf3)
        ByteWriter(message.payload).u8(0);
    writeAmf(message.payload, command.name);
    writeAmf(message.payload, command.number);
    writeAmf(message.payload, command.object);
    for (const auto& argument : command.arguments)
        writeAmf(message.payload, argument, encoding);
    return message;
}

void Calls::call(const QString& method, const ValueList& arguments, Connection::Answer answer)
{
    Command command{method, 0, nullptr, arguments};
    if (answer) {
        command.number = ++m_lastNumber;
        m_answers.emplace(command.number, std::move(answer));
    }
    m_link->send(writeCommand(command, m_link->encoding));
}

void Calls::take(const Command& command, Handler handler)
{
    const bool isResult = command.name == "_result"_L1;
    if (!isResult && command.name != "_error"_L1) {
        const auto link = m_link;
        const Value result = handler ? handler(command.name, command.arguments) : Value();
        if (command.number != 0)
            answerCall(*link, command.number, result);
        return;
    }
    if (const auto found = m_answers.extract(command.number))
        found.mapped()(isResult, command.arguments.empty() ? Value() : command.arguments.front());
}

void answerCall(Link& link, double number, const Value& result)
{
    link.send(writeCommand({u"_result"_s, number, nullptr, {result}}, link.encoding));
}

} // namespace rtmp

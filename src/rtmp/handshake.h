#pragma once

#include "rtmp/signature.h"

namespace rtmp {

// The exchange of random blocks that opens every connection. It signs its blocks, because some servers talk
// to known players only, and goes on without when the other side doesn't.
class Handshake
{
public:
    enum class Role { Client, Server };
    enum class State { Running, Done, Failed };
    explicit Handshake(Role role);

    QByteArray opening() const;              // what is sent before the other side has said anything
    QByteArray add(const QByteArray& bytes); // gives what to answer
    State state() const { return m_state; }
    const QByteArray& rest() const { return m_input; } // once done: what came behind the handshake

private:
    QByteArray answer(const QByteArray& block);

    Role m_role;
    State m_state = State::Running;
    QByteArray m_own;
    QByteArray m_input;
    bool m_hasAnswered = false;
};

} // namespace rtmp

/*
 * Counts the holds on the clock for each reason and tells listeners when a reason's count leaves
 * or reaches zero, or when the user's wish flips; what runs() says then is theirs to ask.
 */
#include "recording/playback/readinessgate.h"

#include <algorithm>

namespace recording {

ReadinessGate::Hold::Hold(Hold&& other) noexcept
    : m_gate(std::move(other.m_gate)), m_reason(std::exchange(other.m_reason, {}))
{}

ReadinessGate::Hold& ReadinessGate::Hold::operator=(Hold&& other) noexcept
{
    // The new one counts before the old one goes: a hold that follows another doesn't let the clock start.
    Hold old = std::move(*this);
    m_gate = std::move(other.m_gate);
    m_reason = std::exchange(other.m_reason, {});
    return *this;
}

// Emptying the reason first makes a second release, such as the destructor's, do nothing. The weak
// pointer lets a hold outlive its gate.
void ReadinessGate::Hold::release()
{
    const auto reason = std::exchange(m_reason, {});
    if (const auto gate = m_gate.lock(); gate && reason)
        (*gate)->change(*reason, -1);
}

ReadinessGate::Hold ReadinessGate::hold(Reason reason)
{
    Hold hold;
    hold.m_gate = m_self;
    hold.m_reason = reason;
    change(reason, 1);
    return hold;
}

// A second hold for the same reason, 1 to 2, raises nothing; only 0 to 1 and 1 to 0 do.
void ReadinessGate::change(Reason reason, int by)
{
    const bool wasHeld = isHeldBy(reason);
    m_holds[reason] += by;
    if (isHeldBy(reason) != wasHeld)
        raise<Changed>();
}

void ReadinessGate::setWanted(bool playing)
{
    if (std::exchange(m_isWanted, playing) != playing)
        raise<Changed>();
}

bool ReadinessGate::isHeld() const
{
    return std::any_of(m_holds.begin(), m_holds.end(), [](int count) { return count > 0; });
}

} // namespace recording

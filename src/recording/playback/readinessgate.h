#pragma once

#include "base/events.h"

#include <array>

namespace recording {

// Decides whether a recording's clock runs: while the user wants it to and nobody holds it. Whoever has to
// wait for something keeps a hold for as long as he waits, and it goes with him, so that no wait outlives its
// reason. When the last hold goes, everything starts together.
class ReadinessGate final : public EventTarget
{
public:
    struct Changed // the clock starts or stops, or somebody else holds it
    {
        static constexpr auto name = "changed";
    };
    enum Reason { Content, Speakers, Share, Film, Thumb, Seek, Connection, End };

    class Hold
    {
    public:
        Hold() = default; // holds nothing
        Hold(Hold&& other) noexcept;
        Hold& operator=(Hold&& other) noexcept;
        ~Hold() { release(); }
        void release();
        explicit operator bool() const { return m_reason.has_value(); }

    private:
        friend ReadinessGate;
        std::weak_ptr<ReadinessGate*> m_gate;
        std::optional<Reason> m_reason;
    };
    [[nodiscard]] Hold hold(Reason reason);

    void setWanted(bool playing); // by the user, with his play button
    bool isWanted() const { return m_isWanted; }
    bool isHeld() const;
    bool isHeldBy(Reason reason) const { return m_holds[reason] > 0; }
    bool runs() const { return m_isWanted && !isHeld(); }

private:
    void change(Reason reason, int by);

    std::array<int, End + 1> m_holds{};
    bool m_isWanted = false;
    std::shared_ptr<ReadinessGate*> m_self = std::make_shared<ReadinessGate*>(this);
};

} // namespace recording

#pragma once

#include <optional>
#include <utility>

// Something that a service was asked for. That there is nothing to show has three reasons, and people need to
// know which one it is: whoever shows this offers to ask again where it failed.
template <typename T>
class Asked
{
public:
    enum State { NotYet, Asking, Failed, Here };
    State state() const { return m_state; }
    bool isAsking() const { return m_state == Asking; }
    bool hasFailed() const { return m_state == Failed; }
    const T* answer() const { return m_answer ? &*m_answer : nullptr; } // the last good one, if there was any

    void ask() { m_state = Asking; }
    void hear(std::optional<T> answer) // nothing: it can't be had
    {
        m_state = answer ? Here : Failed;
        if (answer)
            m_answer = std::move(answer);
    }

private:
    State m_state = NotYet;
    std::optional<T> m_answer;
};

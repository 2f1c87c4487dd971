#include "net/http.h"

HttpCall::HttpCall(std::weak_ptr<const void> pending, std::function<void()> abort)
    : m_pending(std::move(pending)), m_abort(std::move(abort))
{}

HttpCall& HttpCall::operator=(HttpCall&& other) noexcept
{
    if (this != &other) {
        cancel();
        m_pending = std::move(other.m_pending);
        m_abort = std::move(other.m_abort);
    }
    return *this;
}

void HttpCall::cancel()
{
    const bool pending = active();
    m_pending.reset();
    if (const auto abort = std::exchange(m_abort, {}); abort && pending)
        abort();
}

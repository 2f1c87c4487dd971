#include "live/videostack.h"

#include <algorithm>

VideoStack::VideoStack()
{
    m_own = m_holders.emplace_back(std::make_unique<Holder>(Holder::Kind::Own)).get();
    m_nobody =
        m_holders.emplace_back(std::make_unique<Holder>(Holder::Kind::Nobody, QStringLiteral("noVideo")))
            .get();
}

VideoStack::Holder* VideoStack::topmost(const QString& id) const
{
    const auto found =
        std::find_if(m_holders.rbegin(), m_holders.rend(), [&](auto& holder) { return holder->id == id; });
    return found == m_holders.rend() ? nullptr : found->get();
}

VideoStack::Holder& VideoStack::add(const QString& id)
{
    return *m_holders.emplace_back(std::make_unique<Holder>(Holder::Kind::User, id));
}

auto VideoStack::place(const Holder& holder)
{
    return std::find_if(m_holders.begin(), m_holders.end(),
                        [&](auto& each) { return each.get() == &holder; });
}

std::unique_ptr<VideoStack::Holder> VideoStack::take(const Holder& holder)
{
    const auto found = place(holder);
    auto taken = std::move(*found);
    m_holders.erase(found);
    return taken;
}

void VideoStack::toTop(const Holder& holder)
{
    std::rotate(place(holder), std::next(place(holder)), m_holders.end());
}

void VideoStack::toBottom(const Holder& holder)
{
    std::rotate(m_holders.begin(), place(holder), std::next(place(holder)));
}

#include "text/textturns.h"

#include <utility>

namespace text {

void TextTurns::add(const LateText& text, TextNode& node, QSizeF size)
{
    if (hasTime()) {
        text.layOut();
        text.show();
        return;
    }
    node.keepPlace(size, [this, text] { wait(text); });
}

void TextTurns::wait(const LateText& text)
{
    m_seen.push_back(text);
    hasTime(); // there will be a next turn
}

bool TextTurns::hasTime()
{
    constexpr auto timeOfTurn = 30ms;
    if (!m_nextTurn.active()) {
        m_begin = m_time.now();
        m_nextTurn = m_time.nextFrame([this] { goOn(); });
    }
    return m_time.now() - m_begin < timeOfTurn;
}

void TextTurns::goOn()
{
    if (m_laidOut == m_batch.size()) {
        m_laidOut = 0;
        for (const LateText& text : std::exchange(m_batch, std::exchange(m_seen, {}))) {
            if (!text.box.expired())
                text.show();
        }
    }
    for (; m_laidOut < m_batch.size() && hasTime(); ++m_laidOut) {
        if (!m_batch[m_laidOut].box.expired())
            m_batch[m_laidOut].layOut();
    }
}

} // namespace text

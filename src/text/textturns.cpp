/*
 * Spreads the reading and laying out of texts over turns of about 30 ms. add() shows at once what
 * it can finish; the rest waits in m_seen from the painting of its place. goOn() lays out one
 * batch, shows it in a later turn and then takes over what was seen meanwhile.
 */
#include "text/textturns.h"

#include <utility>

namespace text {

void TextTurns::add(const LateText& text, TextNode& node, QSizeF size)
{
    Work work{text, {}, {}};
    if (finish(work)) {
        text.show();
        return;
    }
    // The copy keeps the flow and fonts already done, so finish() resumes there.
    node.keepPlace(size, [this, work] {
        m_seen.push_back(work);
        hasTime(); // there will be a next turn
    });
}

bool TextTurns::finish(Work& work)
{
    for (; hasTime(); work.letters.pop_back()) {
        if (work.text.box.expired())
            return true;
        if (!work.flow) {
            work.flow = work.text.read();
            work.letters = lettersOfEachFont(*work.flow);
        }
        if (work.letters.size() <= 1) { // the last font is found together with the text
            work.text.layOut(*work.flow);
            return true;
        }
        // Asked only so that the font is found now; the size is dropped.
        Document(work.letters.back()).size();
    }
    return false;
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
        for (const Work& work : std::exchange(m_batch, std::exchange(m_seen, {}))) {
            if (!work.text.box.expired())
                work.text.show();
        }
    }
    while (m_laidOut < m_batch.size() && finish(m_batch[m_laidOut]))
        ++m_laidOut;
}

} // namespace text

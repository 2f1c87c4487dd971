#pragma once

#include "recording/board/paper.h"
#include "text/textturns.h"

namespace recording {

// A box of plain text on a recorded whiteboard.
class TextLanguage final : public display::Node
{
public:
    TextLanguage(const Paper& paper, std::shared_ptr<text::TextTurns> turns)
        : m_paper(paper), m_turns(std::move(turns))
    {}

    void PrepareShape(const EventRecord& record);
    static bool isBlank(const EventRecord& record); // which takes the box away

private:
    const Paper m_paper;
    const std::shared_ptr<text::TextTurns> m_turns;
    const std::shared_ptr<text::TextNode> m_text = std::make_shared<text::TextNode>();
};

} // namespace recording

#pragma once

#include "display/node.h"
#include "recording/board/paper.h"

namespace recording {

// A box of plain text on a recorded whiteboard.
class TextLanguage final : public display::Node
{
public:
    explicit TextLanguage(const Paper& paper) : m_paper(paper) {}

    void PrepareShape(const EventRecord& record);
    static bool isBlank(const EventRecord& record); // which takes the box away

private:
    const Paper m_paper;
};

} // namespace recording

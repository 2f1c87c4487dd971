#pragma once

#include "text/textturns.h"

namespace recording {

// Formatted text in a box, laid out only when somebody sees it: a class may hold thousands of them. What the
// markup doesn't say of its size is written in `size`. `node` draws it, anew when it had to wait.
display::Operation richText(const QString& markup, const QRectF& box, double size,
                            const display::NodePtr& node, const std::shared_ptr<text::TextTurns>& turns);

} // namespace recording

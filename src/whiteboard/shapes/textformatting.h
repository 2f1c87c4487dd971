#pragma once

#include "display/input.h"
#include "text/flow.h"

#include <QVariant>

class EnhancedText;

// The formats of a rich text box: commands that apply to what is selected or will be written next, the keys
// for them, and the highlighter.
class TextFormatting
{
public:
    explicit TextFormatting(EnhancedText& box) : m_box(box) {}

    void updateFormatting(const QString& command, const QVariant& value);
    void insertSpecialSymbol(const QString& code); // four hexadecimal digits
    bool press(const display::KeyPressed& event);  // whether the key was one of these
    void pointerReleased();                        // with the highlighter in hand it marks what was selected
    void endHighlight();                           // it does not run on into what is written behind it
    void follow(int length);                       // of the text

    text::Format format; // as published last
    bool highlights = false;

private:
    void apply(const text::Format& change);
    void highlight(bool marks);
    void mark(const text::Background& background);

    EnhancedText& m_box;
    int m_length = 0;
    bool m_isApplying = false;
};

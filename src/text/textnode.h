#pragma once

#include "display/keyboard.h"
#include "text/editor.h"

namespace text {

// Shows a text in a display tree, its column's corner at the node's origin. Where it can be edited, a press
// puts the caret there and the keys follow; a second one at the same place takes the whole word.
class TextNode final : public display::Node, public display::TextInput
{
public:
    explicit TextNode(const QString& name = {});

    Document& document() { return content().document; }
    Editor& editor() { return content().editor; }
    void setEditable(bool editable);
    bool isEditable() const { return m_isEditable && (!isAllowed || isAllowed()); }
    std::function<bool()> isAllowed; // asked each time
    bool hasFocus() const { return m_hasFocus; }
    void refresh();            // after the document was changed past the editor
    void setRoom(QSizeF room); // answers a press, also where no line of text is
    // Until the next refresh nothing is shown there, and whoever would see it is told once, from within the
    // painting.
    void keepPlace(QSizeF size, std::function<void()> onSeen);

    std::function<void()> onChanged;                       // text, caret or selection, under the user's hand
    std::function<bool(const display::KeyPressed&)> onKey; // what it takes never gets to the text

    display::TextInput* textInput() override { return isEditable() ? this : nullptr; }
    void inputMethod(const QInputMethodEvent& event) override { editor().inputMethod(event); }
    QVariant inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const override
    {
        return m_content ? m_content->editor.inputMethodQuery(query, argument) : QVariant();
    }

private:
    struct Content
    {
        Document document;
        Editor editor{document};
    };
    Content& content(); // made when it is first needed: thousands would take long

    void pressed(const display::PointerPressed& event);
    void setFocused(bool focused);

    std::shared_ptr<Content> m_content;
    QSizeF m_room;
    bool m_isEditable = false;
    bool m_hasFocus = false;
    bool m_isSelecting = false;
    Lifetime m_life;
};

} // namespace text

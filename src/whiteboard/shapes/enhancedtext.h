#pragma once

#include "text/textnode.h"
#include "whiteboard/shapes/textformatting.h"
#include "whiteboard/shapes/texttool.h"

// The rich text box. A tap selects it, a second one puts the caret into its text. Unlike other shapes it
// changes under the user's hand: it tells the canvas what was written, and only somebody else's record
// replaces it.
class EnhancedText final : public TextTool
{
public:
    explicit EnhancedText(std::shared_ptr<ShapeContext> context);

    void updateFormatting(const QString& command, const QVariant& value)
    {
        m_formatting.updateFormatting(command, value);
    }
    void insertSpecialSymbol(const QString& code) { m_formatting.insertSpecialSymbol(code); }
    const text::Format& Format() const { return m_formatting.format; } // at the caret, or of what is selected
    const QString& TextData() const { return m_textData; }             // the markup as it was told last

    void showAnchors() override;
    void hideAnchors() override;
    void takeOver(ShapesOutterContainer& old) override; // the text that is being edited, with its caret
    bool isWritten() const override { return m_layer->hasFocus(); }

private:
    friend class TextFormatting;

    Rules rules() const override { return {.takesText = m_isEdited}; }
    void DrawShape() override;
    text::Flow read();
    void layOut(const text::Flow& flow);
    void showText();
    void drawTint();
    void click(const display::PointerReleased& event);
    void beginEditing();
    void endEditing();
    bool isEmptied() const;

    void selectionChange();
    void exportText();
    void fitBox();
    void wrapAtEdge();
    void publishFormat();
    void followDirection();
    text::Document& document() { return m_layer->document(); }

    std::shared_ptr<text::TextNode> m_layer;
    display::NodePtr m_tint;
    TextFormatting m_formatting{*this};
    QString m_textData;
    QPointF m_pressed;
    bool m_isWhole = true; // all of its text could be read, and none is left out
    bool m_isLaidOut = false;
    bool m_isEdited = false;
    int m_length = 0;               // of the text that is edited, as it was told last
    bool m_propertiesShown = false; // since it was last deselected
    Timer m_publishing;
    Lifetime m_life;
};

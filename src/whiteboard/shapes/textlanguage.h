#pragma once

#include "text/textnode.h"
#include "whiteboard/shapes/shapesouttercontainer.h"

// The plain text box: one look for all of its text, written into at once wherever it is pressed, and moved by
// the square that shows above it meanwhile. It stands and turns about its top left corner, and is never
// selected.
class TextLanguage final : public ShapesOutterContainer
{
public:
    explicit TextLanguage(std::shared_ptr<ShapeContext> context);

    const QString& TextData() const { return m_textData; } // as it was told last
    void takeOver(ShapesOutterContainer& old) override;    // the text that is being written, with its caret
    bool isWritten() const override { return m_textArea->hasFocus() || m_updating.active(); }
    QPointF home() const override { return *shapeInfo->startPoint; }

    void showAnchors() override {} // it has none, and its text stays at hand
    void hideAnchors() override {}

private:
    Rules rules() const override { return {.hasFrame = false, .canMove = false, .takesText = true}; }
    void DefineAnchorPoints() override;
    void DrawShape() override;
    QPointF startCorner() const override { return position(); }
    text::Flow read();
    void layOut(const text::Flow& flow);
    void showText();
    void fitHeight();
    void drawBackground();
    void buildDragger();

    void pressed(const display::PointerPressed& event);
    bool press(const display::KeyPressed& event);
    text::Format looks() const;
    void changeLooks(const text::Format& change);
    void changed();
    void updateOnNoOperation();
    void leave();
    void focusOut();
    void finish();
    QString content();

    std::shared_ptr<text::TextNode> m_textArea;
    display::NodePtr m_dragger;
    QString m_textData;
    int m_length = 0;      // of the text, as it was told last
    bool m_isWhole = true; // nothing of its text is left out
    Timer m_leaving;
    Timer m_updating;
    Lifetime m_life;
};

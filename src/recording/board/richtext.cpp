/*
 * Draws a box of formatted text as one operation of a node, and lays the text out at its first
 * painting rather than when the operation is made. If the shared turns still have time, paint()
 * composes the document and draws it at once. Otherwise it draws nothing and queues a turn, which
 * composes the document later and makes the node draw itself anew. The document is then kept for
 * all later paintings.
 */
#include "recording/board/richtext.h"

#include "text/document.h"
#include "text/markup.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr qsizetype longestText = 10000; // characters that are laid out, whatever a record holds

void drawAnew(display::Node& node)
{
    // The operations are copied first: clearing the node would otherwise take away what is to be
    // put back.
    const std::vector<display::Operation> drawing = node.drawing();
    node.clearDrawing();
    for (const display::Operation& operation : drawing)
        node.draw(operation);
}

class RichText final : public display::Painted, public std::enable_shared_from_this<RichText>
{
public:
    RichText(const QString& markup, const QRectF& box, double size, const display::NodePtr& node,
             std::shared_ptr<text::TextTurns> turns)
        : m_markup(markup), m_box(box), m_size(size), m_node(node), m_turns(std::move(turns))
    {}

    // The letters here may be a little larger than where it was written.
    QRectF bounds() const override { return m_box.adjusted(0, 0, besides, m_box.height() / 2 + below); }

    void paint(QPainter& painter, const QRectF& part) const override
    {
        // Once a turn is queued the text is left to it, even if a later painting finds time.
        if (!m_document && !m_isWaiting && m_turns->hasTime())
            compose();
        if (!m_document) {
            waitForTurn();
            return;
        }
        painter.save();
        painter.setClipRect(bounds() & part, Qt::IntersectClip);
        painter.translate(m_box.topLeft());
        QAbstractTextDocumentLayout::PaintContext context;
        // The painter now starts at the box's corner, so the clip moves the opposite way: for a
        // box at (100, 50), a part that begins at (120, 60) begins at (20, 10).
        context.clip = part.translated(-m_box.topLeft());
        context.palette.setColor(QPalette::Text, Qt::black);
        m_document->text().documentLayout()->draw(&painter, context);
        painter.restore();
    }

    QString describe() const override { return u"text "_s + m_markup; }

private:
    static constexpr double besides = 10, below = 15; // as in the class: the column is wider than its box

    void waitForTurn() const
    {
        // The flag is set in the same step as it is read, so that repeated paintings queue a
        // single turn.
        if (!std::exchange(m_isWaiting, true))
            m_turns->wait({weak_from_this(), [this] { compose(); },
                           [this] {
                               if (const display::NodePtr node = m_node.lock())
                                   drawAnew(*node);
                           }});
    }

    void compose() const
    {
        // Markup that can't be read gives an empty document. There must be one, since paint()
        // takes a missing document as a reason to wait.
        text::Flow flow = text::read(m_markup).value_or(text::Flow());
        text::cutAfter(flow, longestText);
        if (!flow.format.family)
            flow.format.family = u"Arial"_s;
        if (!flow.format.size)
            flow.format.size = m_size;
        m_document = std::make_unique<text::Document>();
        m_document->setWidth(m_box.width() + besides);
        m_document->setFlow(flow);
    }

    QString m_markup;
    QRectF m_box;
    double m_size;
    // Weak, because the node holds this text in its drawing: two strong pointers would keep both
    // alive for good.
    std::weak_ptr<display::Node> m_node;
    std::shared_ptr<text::TextTurns> m_turns;
    mutable bool m_isWaiting = false;
    mutable std::unique_ptr<text::Document> m_document;
};

} // namespace

display::Operation richText(const QString& markup, const QRectF& box, double size,
                            const display::NodePtr& node, const std::shared_ptr<text::TextTurns>& turns)
{
    return std::make_shared<RichText>(markup, box, size, node, turns);
}

} // namespace recording

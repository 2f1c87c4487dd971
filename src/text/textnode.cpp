/*
 * Shows a document at a node and turns presses and keys into work for its editor. What the editor
 * changes comes back through its onChanged to refresh(), which replaces the drawing by a new
 * PaintedText with the selection of that moment. Focus and permission to edit together decide
 * whether a selection is handed over at all. keepPlace() puts an empty Place there instead, which
 * the next refresh() clears away.
 */
#include "text/textnode.h"

#include "text/markup.h"

#include <QAbstractTextDocumentLayout>
#include <QPainter>
#include <utility>

namespace text {

namespace {

struct Selection
{
    int anchor, position, caret;
    bool operator==(const Selection&) const = default;
};

// Shares the live document, so size and text are those of the moment of painting, while the
// selection is a copy from the last refresh.
class PaintedText final : public display::Painted
{
public:
    PaintedText(std::shared_ptr<const Document> document, std::optional<Selection> selection)
        : m_document(std::move(document)), m_selection(selection)
    {}

    QRectF bounds() const override { return {{}, m_document->size()}; }

    void paint(QPainter& painter, const QRectF& part) const override
    {
        QAbstractTextDocumentLayout::PaintContext context;
        context.clip = part;
        context.palette.setColor(QPalette::Text, Qt::black);
        if (m_selection) {
            QTextCursor selected(const_cast<QTextDocument*>(&m_document->text())); // only to name its place
            // Moves both ends, so the anchor must be set first; the next call keeps it and moves
            // only the position.
            selected.setPosition(m_selection->anchor);
            selected.setPosition(m_selection->position, QTextCursor::KeepAnchor);
            QTextCharFormat marked;
            marked.setBackground(QColor(0x1A, 0x73, 0xE8, 0x55));
            context.selections.append({selected, marked});
            // Without a selection this stays at Qt's default of -1 and no caret is drawn.
            context.cursorPosition = m_selection->caret;
        }
        painter.save();
        // IntersectClip keeps the clip the painter came with; the default would replace it.
        painter.setClipRect(bounds() & part, Qt::IntersectClip);
        m_document->text().documentLayout()->draw(&painter, context);
        painter.restore();
    }

    QString describe() const override
    {
        Flow flow = m_document->flow(); // its spans say all of their looks
        flow.format = {};
        return QStringLiteral("text ") + write(flow);
    }

private:
    std::shared_ptr<const Document> m_document;
    std::optional<Selection> m_selection;
};

class Place final : public display::Painted
{
public:
    Place(QSizeF size, std::function<void()> onSeen) : m_size(size), m_onSeen(std::move(onSeen)) {}

    QRectF bounds() const override { return {{}, m_size}; }
    void paint(QPainter&, const QRectF&) const override
    {
        // Emptied before the call, so a further painting, even one from within the callback, tells
        // nobody again. The local copy also lives on if the callback replaces this drawing.
        if (const auto tell = std::exchange(m_onSeen, {}))
            tell();
    }
    QString describe() const override { return QStringLiteral("place for a text"); }

private:
    QSizeF m_size;
    mutable std::function<void()> m_onSeen;
};

} // namespace

TextNode::TextNode(const QString& name) : Node(name)
{
    on<display::PointerPressed>(m_life, [this](const display::PointerPressed& event) { pressed(event); });
    on<display::PointerMoved>(m_life, [this](const display::PointerMoved& event) {
        if (!m_isSelecting)
            return;
        editor().selectAt(fromRoot(event.point), true);
        event.stop();
    });
    on<display::PointerReleased>(m_life, [this] { m_isSelecting = false; });
    on<display::PointerWithdrawn>(m_life, [this] { m_isSelecting = false; });
    on<display::KeyPressed>(m_life, [this](const display::KeyPressed& event) {
        // onKey comes first, and what it takes ends the test before the editor is asked. A key
        // that neither takes is not stopped.
        if (isEditable() &&
            ((onKey && onKey(event)) || editor().press(event.key, event.text, event.modifiers)))
            event.stop();
    });
    on<display::FocusGained>(m_life, [this] { setFocused(true); });
    on<display::FocusLost>(m_life, [this] { setFocused(false); });
}

TextNode::Content& TextNode::content()
{
    if (!m_content) {
        m_content = std::make_shared<Content>();
        m_content->document.text().documentLayout()->setProperty("cursorWidth", 2);
        m_content->editor.onChanged = [this] {
            // Drawn anew first, so that whoever listens to onChanged finds the node up to date.
            refresh();
            if (onChanged)
                onChanged();
            raiseUpwards(display::TextInputChanged());
        };
    }
    return *m_content;
}

void TextNode::setEditable(bool editable)
{
    m_isEditable = editable;
    if (m_hasFocus && !editable)
        display::leaveFocus(*this);
    refresh();
}

void TextNode::refresh()
{
    std::optional<Selection> selection;
    // isEditable() asks isAllowed anew, so marking and caret can vanish at a refresh though the
    // focus is still here.
    if (m_hasFocus && isEditable())
        selection = {editor().anchor(), editor().position(), editor().shownCaret()};
    clearDrawing();
    if (!m_room.isEmpty()) {
        QPainterPath room;
        room.addRect({{}, m_room});
        draw(display::Figure{room, {}, Qt::transparent});
    }
    // The pointer leads to the document but owns the whole Content, which thus outlives the node
    // while a drawing holds it. The constructor takes m_content by reference, so it sees what
    // document() may only now have made.
    draw(std::make_shared<PaintedText>(std::shared_ptr<Document>(m_content, &document()), selection));
}

void TextNode::setRoom(QSizeF room)
{
    if (std::exchange(m_room, room) != room)
        refresh();
}

void TextNode::keepPlace(QSizeF size, std::function<void()> onSeen)
{
    clearDrawing();
    draw(std::make_shared<Place>(size, std::move(onSeen)));
}

void TextNode::setFocused(bool focused)
{
    m_hasFocus = focused;
    refresh();
}

void TextNode::pressed(const display::PointerPressed& event)
{
    if (!isEditable())
        return;
    event.stop();
    // Both are read before focus and caret change. With focus and the caret at 7, a press that
    // lands at 7 again takes the word; the press that brings the focus only places the caret. No
    // time limit applies between the two.
    const bool hadFocus = m_hasFocus;
    const int before = editor().position();
    display::takeFocus(*this);
    editor().selectAt(fromRoot(event.point), event.pointer.modifiers & Qt::ShiftModifier);
    m_isSelecting = true;
    if (hadFocus && !editor().hasSelection() && editor().position() == before)
        editor().selectWordAt(fromRoot(event.point));
}

} // namespace text

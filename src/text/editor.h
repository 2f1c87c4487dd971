#pragma once

#include "text/document.h"

#include <QTextCursor>
#include <QVariant>

class QInputMethodEvent;
class QKeyEvent;

namespace text {

// A text under somebody's hands: caret and selection, the keys of a text field, composed letters, formats.
// Positions count characters from 0, paragraph ends too.
class Editor
{
public:
    explicit Editor(Document& document) : m_document(document), m_cursor(&document.text()) {}

    std::function<void()> onChanged; // text, caret or selection

    int anchor() const { return m_cursor.anchor(); }
    int position() const { return m_cursor.position(); }
    int length() const { return m_document.text().characterCount() - 1; }
    bool hasSelection() const { return m_cursor.hasSelection(); }
    void select(int anchor, int position);
    void selectAt(QPointF point, bool keepsAnchor); // puts the caret there
    void selectWordAt(QPointF point);

    bool press(int key, const QString& text, Qt::KeyboardModifiers held); // whether a text field uses it
    void insert(const QString& text);                                     // in place of what is selected
    // Somebody else has changed the text: only what differs is exchanged, so that caret, selection and
    // letters that are being composed stay where they are.
    void follow(const Flow& flow);
    void undo();
    void redo();
    void copy() const;
    void cut();
    void paste();

    // Of what is selected, or of what will be written next. Says only what is the same in all of it.
    Format format() const { return format(m_cursor.selectionStart(), m_cursor.selectionEnd()); }
    Format format(int from, int to) const;
    void apply(const Format& format);

    void inputMethod(const QInputMethodEvent& event);
    QVariant inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const;
    QRectF caret(int position) const;
    int shownCaret() const; // as documents are painted: within composed letters it is below -1

private:
    bool move(const QKeyEvent& event);
    bool change(const QKeyEvent& event);
    Format nextFormat() const;
    void write(const QString& text, const Format& looks);
    void removeSelected();
    void compose(const QInputMethodEvent& event);
    void changed();

    Document& m_document;
    QTextCursor m_cursor;
    int m_composedCaret = 0;
};

} // namespace text

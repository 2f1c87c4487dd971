/*
 * Turns keys, points, input method events and changes made elsewhere into steps of one QTextCursor
 * on a Document that the editor only refers to. A key goes through move, then change, then the
 * clipboard, undo and typing branches of press. Text that is put in goes through write and text
 * that is taken out mostly through removeSelected, so that both agree on the looks that go on.
 * Letters being composed stand in the layout of the caret's block and not in the document, so
 * positions don't count them. What somebody does here ends in changed, while follow leaves that
 * out.
 */
#include "text/editor.h"

#include <QAbstractTextDocumentLayout>
#include <QClipboard>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <QTextLayout>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace text {

namespace {

// A field also differs if only one of both formats says something. Once open it stays open, so the
// order in which pieces are compared doesn't matter: sizes 12, 14 and 12 leave the size open.
void keepCommon(Format& all, const Format& other)
{
    withEachField(all, other, [](auto& field, const auto& same) {
        if (field != same)
            field.reset();
    });
}

// Where a caret goes on when a text has changed at several places: behind the same letter as before. Both
// texts are compared by what they have in common, in the order in which they have it.
int placeIn(const QString& after, const QString& before, int position)
{
    // Keeps the table below at about a million numbers at most, since it grows with the product of
    // both lengths.
    constexpr qsizetype longest = 1000; // between the first and the last change
    const qsizetype shorter = std::min(before.size(), after.size());
    qsizetype start = 0, end = 0; // how much is the same at both ends
    while (start < shorter && before[start] == after[start])
        ++start;
    // The bound keeps both ends from overlapping: from "aa" to "aaa" the start takes 2 letters and
    // nothing is left for the end.
    while (end < shorter - start && before[before.size() - 1 - end] == after[after.size() - 1 - end])
        ++end;
    // What is inserted right at the caret comes to stand behind it: with the caret at 1, "ab" to
    // "aXb" leaves it at 1.
    if (position <= start)
        return position;
    // Here the distance to the end of the text is kept: from "abc" to "aXbc" a caret at 2 goes to
    // 4 - (3 - 2) = 3, still behind the "b".
    if (position >= before.size() - end)
        return int(after.size() - (before.size() - position));
    const QStringView old = QStringView(before).sliced(start, before.size() - end - start);
    const QStringView now = QStringView(after).sliced(start, after.size() - end - start);
    // Too much has changed for the table, so the caret keeps its offset, but goes no further than
    // the changed part reaches.
    if (old.size() > longest || now.size() > longest)
        return int(start + std::min(position - start, now.size()));

    const size_t row = size_t(now.size()) + 1;
    // Entry i * row + j is the length of the longest sequence that old from i and now from j have
    // in common. The last row and column stay 0, which is what the loops need at the ends.
    std::vector<int> common(size_t(old.size() + 1) * row); // from each pair of places to the ends
    // Backwards, because each entry is made from those with a greater i or j.
    for (size_t i = size_t(old.size()); i-- > 0;) {
        for (size_t j = size_t(now.size()); j-- > 0;) {
            const int skipped = std::max(common[(i + 1) * row + j], common[i * row + j + 1]);
            common[i * row + j] =
                old[qsizetype(i)] == now[qsizetype(j)] ? common[(i + 1) * row + j + 1] + 1 : skipped;
        }
    }
    // Walks along one longest common sequence up to the caret. Only a match moves place, so the
    // caret ends behind the last kept letter before it: from "abcd" to "xxbyd" a caret at 2 skips
    // "a" and both "x", matches "b" and goes to 3.
    size_t i = 0, j = 0, place = 0;
    while (i < size_t(position - start) && j < size_t(now.size())) {
        if (old[qsizetype(i)] == now[qsizetype(j)]) {
            ++i;
            place = ++j;
        } else if (common[(i + 1) * row + j] >= common[i * row + j + 1]) {
            ++i;
        } else {
            ++j;
        }
    }
    return int(start + qsizetype(place));
}

// With Ctrl a letter is a command. All else that is held may be how a keyboard writes its third signs.
bool isTyped(const QKeyEvent& event)
{
    // Arrows, Shift and the like bring no text.
    if (event.text().isEmpty())
        return false;
    // Ctrl alone or with Shift makes a command. Ctrl with Alt doesn't, as AltGr can arrive that
    // way.
    const bool isCommand = (event.modifiers() & ~Qt::ShiftModifier) == Qt::ControlModifier;
    // A letter beyond 0xFFFF begins with a surrogate, and joiners are format characters. isPrint
    // refuses both, so they are let in by name.
    const QChar first = event.text().front();
    return !isCommand && (first.isPrint() || first.isSurrogate() || first.category() == QChar::Other_Format);
}

} // namespace

void Editor::select(int anchor, int position)
{
    // The anchor has to come first, since setPosition without KeepAnchor moves both ends.
    m_cursor.setPosition(std::clamp(anchor, 0, length()));
    m_cursor.setPosition(std::clamp(position, 0, length()), QTextCursor::KeepAnchor);
    changed();
}

void Editor::selectAt(QPointF point, bool keepsAnchor)
{
    // A fuzzy hit takes the nearest place, so a click beside a line still puts the caret
    // somewhere.
    const int position = m_document.text().documentLayout()->hitTest(point, Qt::FuzzyHit);
    if (position >= 0)
        select(keepsAnchor ? anchor() : position, position);
}

void Editor::selectWordAt(QPointF point)
{
    if (m_document.text().documentLayout()->hitTest(point, Qt::ExactHit) < 0)
        return; // beside the text no word is meant
    // The word is looked for around the caret, which has to be there first. onChanged hears of the
    // bare caret and then of the word.
    selectAt(point, false);
    m_cursor.select(QTextCursor::WordUnderCursor);
    changed();
}

// The answer says whether the key belongs to the editor, not whether something happened: Copy
// without a selection is still used up. Typing comes last, so that no shortcut ends up as a
// letter.
bool Editor::press(int key, const QString& text, Qt::KeyboardModifiers held)
{
    // As an event the key can be compared with the shortcuts of the platform.
    const QKeyEvent event(QEvent::KeyPress, key, held, text);
    if (move(event) || change(event))
        return true;
    if (event.matches(QKeySequence::Copy))
        copy();
    else if (event.matches(QKeySequence::Cut))
        cut();
    else if (event.matches(QKeySequence::Paste))
        paste();
    else if (event.matches(QKeySequence::Undo))
        undo();
    else if (event.matches(QKeySequence::Redo) || (held == Qt::ControlModifier && key == Qt::Key_Y))
        redo();
    else if (event.matches(QKeySequence::SelectAll))
        select(0, length());
    else if (isTyped(event))
        insert(text);
    else
        return false;
    return true;
}

bool Editor::move(const QKeyEvent& event)
{
    static constexpr struct
    {
        // Two shortcuts share each way; the one that matched decides in the end whether the anchor
        // stays.
        QKeySequence::StandardKey moves, selects;
        QTextCursor::MoveOperation way;
    } ways[] = {
        {QKeySequence::MoveToNextChar, QKeySequence::SelectNextChar, QTextCursor::Right},
        {QKeySequence::MoveToPreviousChar, QKeySequence::SelectPreviousChar, QTextCursor::Left},
        {QKeySequence::MoveToNextWord, QKeySequence::SelectNextWord, QTextCursor::WordRight},
        {QKeySequence::MoveToPreviousWord, QKeySequence::SelectPreviousWord, QTextCursor::WordLeft},
        {QKeySequence::MoveToNextLine, QKeySequence::SelectNextLine, QTextCursor::Down},
        {QKeySequence::MoveToPreviousLine, QKeySequence::SelectPreviousLine, QTextCursor::Up},
        {QKeySequence::MoveToStartOfLine, QKeySequence::SelectStartOfLine, QTextCursor::StartOfLine},
        {QKeySequence::MoveToEndOfLine, QKeySequence::SelectEndOfLine, QTextCursor::EndOfLine},
        {QKeySequence::MoveToStartOfDocument, QKeySequence::SelectStartOfDocument, QTextCursor::Start},
        {QKeySequence::MoveToEndOfDocument, QKeySequence::SelectEndOfDocument, QTextCursor::End},
    };
    const auto way = std::find_if(std::begin(ways), std::end(ways), [&](const auto& each) {
        return event.matches(each.moves) || event.matches(each.selects);
    });
    if (way == std::end(ways))
        return false;
    m_cursor.movePosition(way->way,
                          event.matches(way->selects) ? QTextCursor::KeepAnchor : QTextCursor::MoveAnchor);
    changed();
    // Also when the caret was at the end already and couldn't move.
    return true;
}

bool Editor::change(const QKeyEvent& event)
{
    // Without a selection the piece to erase is selected first, so both cases keep the looks of an
    // emptied line. At the edge of the text nothing gets selected and removeSelected does nothing.
    const auto erase = [&](QTextCursor::MoveOperation way) {
        if (!hasSelection())
            m_cursor.movePosition(way, QTextCursor::KeepAnchor);
        removeSelected();
    };
    // Shift is easily still held while erasing. Backspace with other keys held is left to the
    // shortcuts for words below.
    const bool isShifted = event.modifiers() == Qt::ShiftModifier;
    if (event.key() == Qt::Key_Backspace && (!event.modifiers() || isShifted))
        erase(QTextCursor::PreviousCharacter);
    else if (event.matches(QKeySequence::Delete))
        erase(QTextCursor::NextCharacter);
    else if (event.matches(QKeySequence::DeleteStartOfWord))
        erase(QTextCursor::PreviousWord);
    else if (event.matches(QKeySequence::DeleteEndOfWord))
        erase(QTextCursor::NextWord);
    else if (event.matches(QKeySequence::InsertLineSeparator))
        write(QString(QChar::LineSeparator), nextFormat());
    else if (event.matches(QKeySequence::InsertParagraphSeparator))
        m_cursor.insertBlock(m_cursor.blockFormat(), charFormat(nextFormat()));
    else if (event.key() == Qt::Key_Tab && !event.modifiers())
        write(u"\t"_s, nextFormat());
    else
        return false;
    changed();
    return true;
}

// What is written looks like the first letter that it replaces, or like the one before it. What else such a
// letter is, a picture or a link, does not go on.
Format Editor::nextFormat() const
{
    // Only the first letter is asked, as a whole selection would leave open whatever differs in
    // it. With 3 to 7 selected that is format(3, 4).
    const int from = m_cursor.selectionStart();
    return hasSelection() ? format(from, from + 1) : format();
}

// insertText replaces the selection itself. An empty text goes the other way, because only
// removeSelected keeps the looks of a line that becomes empty. Callers have to tell of the change.
void Editor::write(const QString& text, const Format& looks)
{
    if (text.isEmpty())
        removeSelected();
    else
        m_cursor.insertText(text, charFormat(looks));
}

// A line that is left empty keeps its looks for what is written there anew.
void Editor::removeSelected()
{
    if (!hasSelection())
        return;
    // Read before the removal, which takes away the letter that has these looks.
    const QTextCharFormat looks = charFormat(nextFormat());
    m_cursor.beginEditBlock(); // one step to take back
    m_cursor.removeSelectedText();
    // The length of a block counts its end, so 1 means that no letter is left.
    if (m_cursor.block().length() == 1) {
        m_cursor.setBlockCharFormat(looks);
        m_document.lineLooksChanged();
    }
    m_cursor.endEditBlock();
}

void Editor::insert(const QString& text)
{
    write(text, nextFormat());
    changed();
}

void Editor::follow(const Flow& flow)
{
    // The composed letters are taken out before the exchange and put in again at the new caret.
    // Both belong to a block's layout, and the caret may be in another block afterwards.
    QTextLayout* layout = m_cursor.block().layout();
    const QString composed = layout->preeditAreaText();
    layout->setPreeditArea(-1, {});
    // The raw text has one character for each position, paragraph ends too, so positions serve as
    // indexes into it.
    const QString before = m_document.text().toRawText();
    // Remembered now, since a cursor moves along when its document is changed.
    const int anchorBefore = anchor(), positionBefore = position();
    m_document.become(flow);
    const QString after = m_document.text().toRawText();
    m_cursor.setPosition(placeIn(after, before, anchorBefore));
    m_cursor.setPosition(placeIn(after, before, positionBefore), QTextCursor::KeepAnchor);
    const QTextBlock block = m_cursor.block();
    if (!composed.isEmpty())
        block.layout()->setPreeditArea(position() - block.position(), composed);
}

void Editor::undo()
{
    // Given the cursor, Qt puts it where the step was taken back.
    m_document.text().undo(&m_cursor);
    changed();
}

void Editor::redo()
{
    m_document.text().redo(&m_cursor);
    changed();
}

void Editor::copy() const
{
    // Without a selection the clipboard keeps what it has. The fragment gives "\n" for paragraph
    // ends, where selectedText would give separators.
    if (hasSelection())
        QGuiApplication::clipboard()->setText(m_cursor.selection().toPlainText());
}

void Editor::cut()
{
    copy();
    // An empty text in place of the selection removes it and tells of the change.
    if (hasSelection())
        insert({});
}

void Editor::paste()
{
    // Only plain text is taken, which then looks like its surroundings. An empty clipboard leaves
    // the selection alone.
    if (const QString text = QGuiApplication::clipboard()->text(); !text.isEmpty())
        insert(text);
}

Format Editor::format(int from, int to) const
{
    if (from == to) {
        // The own cursor also knows looks that were applied without a selection and that no letter
        // has yet.
        if (from == position())
            return formatOf(m_cursor.charFormat());
        QTextCursor there(&m_document.text());
        there.setPosition(std::clamp(from, 0, length()));
        return formatOf(there.charFormat());
    }
    // Empty until the first piece is met. A default Format would count as one that leaves
    // everything open, and nothing would be left in common.
    std::optional<Format> common;
    QTextBlock block = m_document.text().findBlock(from);
    for (; block.isValid() && block.position() < to; block = block.next()) {
        for (auto at = block.begin(); !at.atEnd(); ++at) {
            const QTextFragment fragment = at.fragment();
            // Pieces that only touch the range don't count: for 3 to 5, one that covers 0 to 3 is
            // passed over.
            if (fragment.position() >= to || fragment.position() + fragment.length() <= from)
                continue;
            const Format format = formatOf(fragment.charFormat());
            if (common)
                keepCommon(*common, format);
            else
                common = format;
        }
    }
    // Calls itself just once, since equal ends take the branch above.
    return common ? *common : format(from, from); // nothing but ends of lines
}

void Editor::apply(const Format& format)
{
    m_cursor.beginEditBlock();
    // Merging leaves alone what the given format doesn't set. Without a selection it changes the
    // looks of what is typed next.
    m_cursor.mergeCharFormat(charFormat(format));
    if (hasSelection() || m_document.isEmpty()) {
        m_cursor.mergeBlockCharFormat(charFormat(format)); // of the lines that are empty
        m_document.lineLooksChanged();
    }
    m_cursor.endEditBlock();
    changed();
}

void Editor::inputMethod(const QInputMethodEvent& event)
{
    // Removing, replacing and writing become one step to undo.
    m_cursor.beginEditBlock();
    compose(event);
    m_cursor.endEditBlock();
    changed();
}

void Editor::compose(const QInputMethodEvent& event)
{
    QTextLayout* layout = m_cursor.block().layout();
    // False if an event only moves the caret or marks within the same composed letters. The
    // selection and the letters in the layout then stay untouched.
    const bool writes = !event.commitString().isEmpty() || event.replacementLength() > 0 ||
                        event.preeditString() != layout->preeditAreaText();
    // Asked before the selection goes, for the same reason as in removeSelected.
    const Format next = nextFormat();
    if (writes && hasSelection()) {
        removeSelected();
        m_cursor.setCharFormat(charFormat(next)); // for what is written once it is composed
    }
    if (!event.commitString().isEmpty() || event.replacementLength() > 0) {
        // The start counts from the caret: at 5, a start of -2 and a length of 2 select 3 to 5,
        // which write then replaces.
        const int from = std::clamp(position() + event.replacementStart(), 0, length());
        m_cursor.setPosition(from);
        m_cursor.setPosition(std::clamp(from + event.replacementLength(), from, length()),
                             QTextCursor::KeepAnchor);
        write(event.commitString(), hasSelection() ? nextFormat() : next);
    }
    const int blockStart = m_cursor.block().position();
    QList<QTextLayout::FormatRange> looks;
    // Behind the composed letters, unless an attribute says otherwise.
    m_composedCaret = int(event.preeditString().size());
    for (const QInputMethodEvent::Attribute& attribute : event.attributes()) {
        if (attribute.type == QInputMethodEvent::Selection) {
            m_cursor.setPosition(std::clamp(blockStart + attribute.start, 0, length()));
            m_cursor.setPosition(std::clamp(blockStart + attribute.start + attribute.length, 0, length()),
                                 QTextCursor::KeepAnchor);
        } else if (attribute.type == QInputMethodEvent::Cursor) {
            m_composedCaret = std::clamp(attribute.start, 0, int(event.preeditString().size()));
        } else if (attribute.type == QInputMethodEvent::TextFormat) {
            // The range counts from the start of the block, the attribute from the composed
            // letters: with the caret at 12 in a block from 10, a start of 1 becomes 3.
            QTextCharFormat format = m_cursor.charFormat();
            format.merge(qvariant_cast<QTextFormat>(attribute.value));
            looks.append({position() - blockStart + attribute.start, attribute.length, format});
        }
    }
    // Fetched again, as the steps above may have brought the caret into another block.
    layout = m_cursor.block().layout();
    if (writes)
        layout->setPreeditArea(position() - m_cursor.block().position(), event.preeditString());
    // Also with an empty list, which clears the marks of the event before.
    layout->setFormats(looks);
}

QVariant Editor::inputMethodQuery(Qt::InputMethodQuery query, const QVariant& argument) const
{
    // For an input method the surrounding text is this one paragraph, so positions count from its
    // start, except for the absolute one.
    const QTextBlock block = m_cursor.block();
    switch (query) {
    case Qt::ImCursorRectangle:
        return caret(position());
    case Qt::ImAnchorRectangle:
        return caret(anchor());
    case Qt::ImFont:
        return m_cursor.charFormat().font();
    case Qt::ImCursorPosition:
        if (argument.userType() == QMetaType::QPointF)
            return m_document.text().documentLayout()->hitTest(argument.toPointF(), Qt::FuzzyHit) -
                   block.position();
        return position() - block.position();
    case Qt::ImAnchorPosition:
        // The anchor may be in another paragraph and is then moved to the nearer end of this one.
        return std::clamp(anchor() - block.position(), 0, block.length() - 1);
    case Qt::ImAbsolutePosition:
        return position();
    case Qt::ImSurroundingText:
        return block.text();
    case Qt::ImTextBeforeCursor:
        return block.text().left(position() - block.position());
    case Qt::ImTextAfterCursor:
        return block.text().mid(position() - block.position());
    case Qt::ImCurrentSelection:
        return m_cursor.selectedText();
    case Qt::ImHints:
        return int(Qt::ImhMultiLine);
    default:
        return {};
    }
}

QRectF Editor::caret(int position) const
{
    const QTextBlock block = m_document.text().findBlock(position);
    const QTextLine line = block.layout()->lineForTextPosition(position - block.position());
    const QPointF corner = m_document.text().documentLayout()->blockBoundingRect(block).topLeft();
    // Without a line laid out there is nothing to measure, and a caret of fixed height stands at
    // the block's corner.
    if (!line.isValid())
        return {corner, QSizeF(1, 16)};
    return {corner + QPointF(line.cursorToX(position - block.position()), line.y()),
            QSizeF(1, line.height())};
}

int Editor::shownCaret() const
{
    const bool composes = !m_cursor.block().layout()->preeditAreaText().isEmpty();
    // Caret 0 in the composed letters gives -2 and caret 3 gives -5; -1 stays free, as it means no
    // caret to Qt.
    return composes ? -(m_composedCaret + 2) : position();
}

void Editor::changed()
{
    // Calling an empty std::function would throw.
    if (onChanged)
        onChanged();
}

} // namespace text

/*
 * Serves a recorded chat as a list model whose row 0 is the newest line. open() gathers the pages
 * from before the tab, apply() only stores what was recorded, and show() tells the views, by new
 * rows at the top or by a reset. Lines are stored oldest first, so rows count backwards, through
 * the tab's lines and then the earlier ones. The oldest m_hidden lines are no rows until
 * moreMsgs_loadHandler() brings them in.
 */
#include "recording/chat/chatcontainer.h"

#include "base/writing.h"
#include "people/chat/chatmarkup.h"
#include "text/document.h"

#include <QTextCursor>

using namespace Qt::StringLiterals;

namespace recording {

namespace {

enum Role { Words = Qt::UserRole };

const QString prefix = u"chat_"_s;

text::Flow read(QString recorded) { return people::convertIntoFlow(recorded.replace("~*~"_L1, "\n"_L1)); }
text::Flow readable(text::Flow line)
{
    text::cutAfter(line, people::longestText);
    for (text::Paragraph& paragraph : line.paragraphs) {
        for (text::Span& span : paragraph)
            span.text = withoutPiles(span.text);
    }
    return line;
}

// Numbers of the documents from the first to the one that is named last.
std::vector<int> pagesUntil(const QString& last, const ChatContainer::Documents& documents)
{
    // "chat_3" gives 3. An empty name gives 0, and with it no pages.
    const int newest = last.section(u'_', 1).toInt();
    std::vector<int> pages;
    for (auto document = documents.keyBegin(); document != documents.keyEnd(); ++document) {
        const int number = document->startsWith(prefix) ? document->sliced(prefix.size()).toInt() : 0;
        if (number > 0 && number <= newest)
            pages.push_back(number);
    }
    // The hash has no order of its own, and by number 10 comes after 2, which it wouldn't by name.
    std::sort(pages.begin(), pages.end());
    return pages;
}

} // namespace

ChatContainer::ChatContainer(const Documents& documents, const QString& missing)
    : m_documents(documents), m_missing{{{{{missing, {.italic = true}}}}}}
{}

const ChatContainer::Lines& ChatContainer::pageOf(const QString& document)
{
    if (!m_documents[document])
        return m_missing;
    // A std::map leaves its values where they are when others are added, so the pointers in
    // m_earlier stay valid while more pages are read.
    const auto [page, isNew] = m_pages.try_emplace(document);
    if (isNew) {
        const text::Flow all = read(m_documents[document].content());
        for (const text::Paragraph& paragraph : all.paragraphs)
            page->second.push_back(readable({{paragraph}, all.format, all.rightToLeft, all.wraps}));
    }
    return page->second;
}

void ChatContainer::open(const Tab& tab)
{
    m_isOpening = true;
    // m_shown still counts the former tab's lines, so show() has to follow before a view asks for
    // a row.
    m_lines.clear();
    m_earlier.clear();
    const Lines* before = nullptr;
    for (const int page : pagesUntil(tab.chat, m_documents)) {
        const Lines& lines = pageOf(prefix + QString::number(page));
        if (std::exchange(before, &lines) == &lines) // a gap is told once, however many pages it has
            continue;
        for (const text::Flow& line : lines)
            m_earlier.push_back(&line);
    }
}

void ChatContainer::apply(const EventRecord& record)
{
    if (record.kind() == u"chat")
        m_lines.push_back(record.content());
}

void ChatContainer::show(Time)
{
    // After open() there may be fewer lines than m_shown and the difference wraps around. It
    // doesn't matter then, as opening takes the first branch whatever it is.
    const size_t added = m_lines.size() - m_shown;
    // The flag is cleared even when nothing was added, so that a jump doesn't turn a later,
    // ordinary line into a reset.
    const bool isFarther = std::exchange(m_isJumping, false) && added > 0;
    if (std::exchange(m_isOpening, false) || isFarther) {
        beginResetModel();
        m_shown = m_lines.size();
        m_hidden = hiddenAfterPage(m_shown);
        endResetModel();
        emit pagesChanged();
        emit newestShown();
    } else if (added > 0) {
        // New lines take rows 0 to added - 1. m_hidden can stay, since it counts from the oldest
        // line.
        beginInsertRows({}, 0, int(added) - 1);
        m_shown = m_lines.size();
        endInsertRows();
    }
}

// What came before the tab counts as one line more, so that nobody pages for a single one.
size_t ChatContainer::hiddenAfterPage(size_t hidden) const
{
    // With 250 lines and something earlier, 251 are left and 150 stay hidden, then 50, then none.
    // With 101 lines and nothing earlier all show at once. The earlier lines appear only when this
    // reaches 0.
    const size_t left = hidden + (m_earlier.empty() ? 0 : 1);
    return left > page + 1 ? hidden - page : 0;
}

void ChatContainer::moreMsgs_loadHandler()
{
    if (!hasMore())
        return;
    const size_t hidden = hiddenAfterPage(m_hidden);
    // Older lines go below the present ones: with 250 shown, going from 150 hidden to 50 adds rows
    // 100 to 199.
    beginInsertRows({}, rows(m_hidden), rows(hidden) - 1);
    m_hidden = hidden;
    endInsertRows();
    emit pagesChanged();
}

int ChatContainer::rows(size_t hidden) const
{
    return int(m_shown - hidden + (hidden == 0 ? m_earlier.size() : 0));
}

int ChatContainer::rowCount(const QModelIndex& parent) const { return parent.isValid() ? 0 : rows(m_hidden); }

text::Flow ChatContainer::line(int row) const
{
    // Of 3 shown lines, row 0 is the third. Row 3 has back = 4, one past them, and so is the last
    // of the earlier ones.
    const size_t back = size_t(row) + 1;
    return back <= m_shown ? readable(read(m_lines[m_shown - back]))
                           : *m_earlier[m_earlier.size() - (back - m_shown)];
}

QVariant ChatContainer::data(const QModelIndex& index, int role) const
{
    return role == Words && checkIndex(index, CheckIndexOption::IndexIsValid)
               ? text::plainText(line(index.row()))
               : QVariant();
}

QHash<int, QByteArray> ChatContainer::roleNames() const { return {{Words, "words"}}; }

void ChatContainer::write(int row, QQuickTextDocument* document) const
{
    if (row < 0 || row >= rowCount())
        return;
    QTextDocument& text = *document->textDocument();
    text::fill(text, line(row));
    // Each line runs in the direction of its own language.
    const QString lineBreak(QChar::LineSeparator);
    // insertBlock() replaces the separator that find() has selected, and the search goes on from
    // there.
    for (QTextCursor at = text.find(lineBreak); !at.isNull(); at = text.find(lineBreak, at))
        at.insertBlock();
}

QString ChatContainer::describe() const
{
    QStringList lines;
    for (const text::Flow* const line : m_earlier)
        lines.append(text::plainText(*line));
    for (size_t i = 0; i < m_shown; ++i)
        lines.append(text::plainText(readable(read(m_lines[i]))));
    return lines.join(u'\n');
}

} // namespace recording

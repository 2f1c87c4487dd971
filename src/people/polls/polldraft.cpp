#include "people/polls/polldraft.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

QString cut(const QString& text, int length)
{
    QString shortened = text.left(length);
    if (text.size() > length && shortened.back().isHighSurrogate())
        shortened.chop(1); // half an emoji
    return shortened;
}

bool isBlank(const QString& text) { return text.trimmed().isEmpty(); }

} // namespace

PollDraft::PollDraft(const PollPaper& paper) : m_question(cut(paper.question, MAX_QUESTION_LENGTH))
{
    for (const QString& text : paper.options)
        append(text);
}

void PollDraft::append(const QString& text)
{
    const QString fitting = cut(text, max_Chars);
    m_options.append({{u"text"_s, fitting}, {u"charLeft"_s, max_Chars - int(fitting.size())}});
}

void PollDraft::modified()
{
    m_isModified = true;
    m_blank = -1;
    emit changed();
}

void PollDraft::setQuestion(const QString& text)
{
    const QString fitting = cut(text, MAX_QUESTION_LENGTH);
    const bool isNew = fitting != m_question;
    m_question = fitting;
    if (isNew)
        modified();
    else if (fitting != text)
        emit changed(); // the view shows more than there is
}

void PollDraft::setOption(int index, const QString& text)
{
    if (index < 0 || index >= m_options.count())
        return;
    const QString fitting = cut(text, max_Chars);
    Record option = m_options.at(index);
    const bool isNew = fitting != option.text(u"text");
    option.set(u"text", fitting);
    option.set(u"charLeft", max_Chars - int(fitting.size()));
    m_options.changed(index);
    if (isNew)
        modified();
}

void PollDraft::addOption()
{
    if (!canAdd())
        return;
    append({});
    modified();
}

void PollDraft::removeOption(int index)
{
    if (!canRemove() || index < 0 || index >= m_options.count())
        return;
    m_options.removeAt(index);
    modified();
}

std::optional<PollPaper> PollDraft::finished()
{
    PollPaper paper{m_question, {}};
    m_blank = isBlank(m_question) ? 0 : -1;
    for (const Record& option : m_options.records()) {
        paper.options.append(option.text(u"text"));
        if (m_blank < 0 && isBlank(paper.options.back()))
            m_blank = int(paper.options.size());
    }
    emit changed();
    return m_blank < 0 && !paper.options.isEmpty() ? std::optional(paper) : std::nullopt;
}

} // namespace people

#include "people/polls/tabviewer.h"

#include "base/numbers.h"
#include "people/polls/pollevents.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

const QStringList voterFields{u"attempeterID"_s, u"optionNum"_s, u"userName"_s};

// Cut, never rounded up: two of three are no 66.67 % yet.
QString cutPercentage(double percentage)
{
    const QString text = numberText(percentage);
    const qsizetype point = text.indexOf(u'.');
    return point < 0 ? text : numberText(text.left(point + 3).toDouble());
}

} // namespace

TabViewer::TabViewer()
    : m_options({u"text"_s, u"optionNumUsers"_s, u"optionAttempted"_s, u"percent"_s}), m_ofOption(voterFields)
{}

void TabViewer::setQuesText(const QString& question)
{
    m_question = question;
    emit changed();
}

void TabViewer::createBarChartResultViewer(const QStringList& options)
{
    std::vector<Record> tally;
    for (const QString& text : options)
        tally.push_back(
            {{u"text"_s, text}, {u"optionNumUsers"_s, 0}, {u"optionAttempted"_s, 0}, {u"percent"_s, "0"}});
    m_options.assign(std::move(tally));
    emit changed();
}

void TabViewer::updatePollResultViewer(RecordList& answers, int participants)
{
    m_answers = &answers;
    m_answerCount = answers.count();
    std::vector<int> votes(size_t(m_options.count()));
    for (const Record& answer : answers.records()) {
        const int option = answer.integer(u"optionNum");
        if (option >= 1 && option <= m_options.count())
            ++votes[size_t(option) - 1];
    }
    for (int i = 0; i < m_options.count(); ++i) {
        const double percentage = participants > 0 ? votes[size_t(i)] * 100.0 / participants : 0;
        Record option = m_options.at(i);
        option.set(u"optionNumUsers", votes[size_t(i)]);
        option.set(u"optionAttempted", percentage);
        option.set(u"percent", cutPercentage(percentage));
        m_options.changed(i);
    }
    narrow();
    emit changed();
    emit counted();
}

void TabViewer::chooseFilter(int option)
{
    m_filter = option == m_filter ? 0 : option;
    narrow();
}

void TabViewer::narrow()
{
    std::vector<Record> found;
    if (m_answers && m_filter > 0)
        std::ranges::copy_if(m_answers->records(), std::back_inserter(found), [this](const Record& answer) {
            return answer.integer(u"optionNum") == m_filter;
        });
    m_ofOption.assign(std::move(found));
    emit votersChanged();
}

QAbstractItemModel* TabViewer::voters()
{
    return m_filter == 0 && m_answers ? m_answers.data() : &m_ofOption;
}

QList<int> TabViewer::votes() const
{
    QList<int> all;
    for (const Record& option : m_options.records())
        all.append(option.integer(u"optionNumUsers"));
    return all;
}

QString TabViewer::textOf(int option) const
{
    return option >= 1 && option <= m_options.count() ? m_options.at(option - 1).text(u"text") : QString();
}

void TabViewer::setView(View view)
{
    if (m_view == view)
        return;
    m_view = view;
    emit viewChanged();
    if (view == Bars)
        raise<BarChartViewSet>();
    else if (view == Pie)
        raise<PieChartViewSet>();
    else
        raise<ListViewSet>();
}

} // namespace people

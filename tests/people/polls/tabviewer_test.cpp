/*
 * Checks how poll answers become counts, shares and a list of voters, and which pie slice lies at
 * a point. Every test of the fixture starts with a viewer of three options, fills the answer list
 * through vote() and hands it over with the number of participants. The results are then read from
 * the viewer's models by role name, as a view would read them.
 */
#include "people/polls/tabviewer.h"

#include "people/polls/piechart.h"
#include "people/polls/pollevents.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using people::TabViewer;

namespace {

struct Results : testing::Test
{
    Results() { viewer.createBarChartResultViewer({u"Five"_s, u"Six"_s, u"Eight"_s}); }
    // The option is a Value because answers may carry it as text or as a number, and both have to
    // count.
    void vote(const QString& name, const Value& option)
    {
        answers.append({{u"attempeterID"_s, name}, {u"optionNum"_s, option}, {u"userName"_s, name}});
    }
    QString option(int row, const char* field)
    {
        const auto& options = *viewer.options();
        // The role is looked up by its name. QHash::key gives 0 for an unknown name, which is the
        // display role, so a misspelt field reads other data instead of failing.
        return options.data(options.index(row, 0), options.roleNames().key(field)).toString();
    }
    QStringList voters()
    {
        QStringList names;
        const auto& list = *viewer.voters();
        for (int row = 0; row < list.rowCount(); ++row)
            names.append(list.data(list.index(row, 0), list.roleNames().key("userName")).toString());
        return names;
    }

    RecordList answers{{u"attempeterID"_s, u"optionNum"_s, u"userName"_s}};
    TabViewer viewer;
};

} // namespace

TEST_F(Results, countVotesOfOptionsThatThePollHas)
{
    EXPECT_EQ(viewer.votes(), QList<int>({0, 0, 0}));
    vote(u"Ann"_s, u"2"_s);
    vote(u"Ben"_s, 2);
    vote(u"Cleo"_s, 1);
    // Options count from 1, so 0 and 4 belong to none of the three. They add to no option's votes
    // but still to the five answers.
    vote(u"Dan"_s, 0);
    vote(u"Eve"_s, 4);
    viewer.updatePollResultViewer(answers, 10);
    EXPECT_EQ(viewer.votes(), QList<int>({1, 2, 0}));
    EXPECT_EQ(viewer.answerCount(), 5);
    viewer.updatePollResultViewer(answers, 10);
    EXPECT_EQ(viewer.votes(), QList<int>({1, 2, 0})) << "counted anew";
}

TEST_F(Results, cutSharesOfTheClassAfterTwoDigits)
{
    // Shares are cut, not rounded: 2 of 3 is 66.666 and gives 66.66. Zeros at the end go, so 10 of
    // 11 gives 90.9, and a class of nobody gives 0 instead of a division by zero.
    const struct
    {
        int votes, participants;
        const char* percent;
    } rows[] = {{2, 3, "66.66"}, {10, 11, "90.9"}, {23, 125, "18.4"},
                {3, 3, "100"},   {1, 8, "12.5"},   {1, 0, "0"}};
    for (const auto& row : rows) {
        answers.clear();
        for (int i = 0; i < row.votes; ++i)
            vote(QString::number(i), 1);
        viewer.updatePollResultViewer(answers, row.participants);
        EXPECT_EQ(option(0, "percent"), row.percent) << row.votes << " of " << row.participants;
    }
}

TEST_F(Results, showTheVotersOfOneOptionOrAll)
{
    vote(u"Ann"_s, u"2"_s);
    vote(u"Ben"_s, u"1"_s);
    viewer.updatePollResultViewer(answers, 3);
    // The viewer gets no update after this, yet Ben is gone from its voters, so it has to follow
    // the list it was given.
    answers.removeAt(1);
    EXPECT_EQ(voters(), QStringList{u"Ann"_s}) << "who leaves the class leaves the list at once";

    viewer.chooseFilter(1);
    EXPECT_EQ(voters(), QStringList());
    vote(u"Cleo"_s, u"1"_s);
    vote(u"Dan"_s, u"2"_s);
    viewer.updatePollResultViewer(answers, 3);
    // The filter outlasts an update: Dan chose option 2 and stays hidden. Choosing the same filter
    // once more lifts it.
    EXPECT_EQ(voters(), QStringList{u"Cleo"_s});
    viewer.chooseFilter(1);
    EXPECT_EQ(voters(), QStringList({u"Ann"_s, u"Cleo"_s, u"Dan"_s}));
}

TEST_F(Results, tellOnceWhichViewShows)
{
    int pies = 0;
    viewer.on<people::PieChartViewSet>(&viewer, [&] { ++pies; });
    viewer.setView(TabViewer::Pie);
    viewer.setView(TabViewer::Pie);
    EXPECT_EQ(pies, 1);
}

TEST(PieChart, knowsTheOptionUnderTheFinger)
{
    people::PieChart pie;
    pie.setSize({200, 200});
    EXPECT_EQ(pie.optionAt(100, 50), 0) << "without votes";
    // Option 1 has a quarter of the votes, from the top clockwise to three o'clock, and option 3
    // has the rest. Option 2 has no slice. The centre is at 100,100, so 180,98 and 180,102 lie on
    // either side of a border, and 5,5 is about 134 away, outside the radius of 100.
    pie.setVotes({1, 0, 3});
    const struct
    {
        QPointF place;
        int option;
    } rows[] = {{{120, 80}, 1}, {{180, 98}, 1}, {{180, 102}, 3}, {{80, 80}, 3}, {{5, 5}, 0}};
    for (const auto& row : rows)
        EXPECT_EQ(pie.optionAt(row.place.x(), row.place.y()), row.option)
            << row.place.x() << ',' << row.place.y();
}

/*
 * Checks how a poll is read from the service's XML and how its loading is repeated when that
 * fails. PollPaper::read turns a parsed reply into a question and options or refuses it, and it
 * shortens texts that are too long. PollFetch sends the request and reports through its callbacks
 * whether it loaded, tries again or has given up. Its test runs on a manual clock and a fake HTTP
 * client, so no real time passes.
 */
#include "people/polls/pollfetch.h"
#include "tests/support/fakeplatform.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using people::PollPaper;

TEST(PollPaper, isReadFromWhatTheServiceSays)
{
    const QByteArray poll =
        "<getpoll><poll language='en'><Q>6 &lt; 7?</Q><A>7</A><O n='9'>Yes</O><O>&lt;b&gt;No&lt;/b&gt;"
        "</O></poll></getpoll>";
    // The marks are escaped in the XML, so they survive parsing as ordinary characters and have to
    // be taken off the texts afterwards.
    const QByteArray marked =
        "<getpoll><poll><Q>&lt;![CDATA[Why?]]&gt;</Q><O>&lt;![CDATA[So]]&gt;</O></poll></getpoll>";
    const struct
    {
        const char* why;
        QByteArray reply;
        PollPaper::Stat stat;
        QStringList texts; // none: refused
    } rows[] = {
        {"texts come as they were written",
         "<r stat='ok'>" + poll + "</r>",
         PollPaper::MustBeOk,
         {u"6 < 7?"_s, u"Yes"_s, u"<b>No</b>"_s}},
        {"marks around texts go",
         "<r stat='ok'>" + marked + "</r>",
         PollPaper::MustBeOk,
         {u"Why?"_s, u"So"_s}},
        {"a question needs the word", "<r>" + poll + "</r>", PollPaper::MustBeOk, {}},
        {"results don't",
         "<r>" + poll + "</r>",
         PollPaper::MayBeMissing,
         {u"6 < 7?"_s, u"Yes"_s, u"<b>No</b>"_s}},
        {"refused", "<r stat='fail'>" + poll + "</r>", PollPaper::MayBeMissing, {}},
        {"no poll", "<r stat='ok'><getpoll/></r>", PollPaper::MustBeOk, {}},
        {"nothing to choose",
         "<r stat='ok'><getpoll><poll><Q>Ready?</Q></poll></getpoll></r>",
         PollPaper::MustBeOk,
         {}},
    };
    for (const auto& row : rows) {
        const auto paper = PollPaper::read(XmlNode::read(row.reply).value(), row.stat);
        // Question and options are compared as one list, which checks their order too. A refused
        // reply becomes an empty list.
        EXPECT_EQ(paper ? QStringList(paper->question) + paper->options : QStringList(), row.texts)
            << row.why;
    }
}

TEST(PollPaper, isNoLongerThanThereIsTimeToLayOut)
{
    const auto letters = [](const QByteArray& question, const QByteArray& option, int options) {
        const auto paper = PollPaper::read(
            *XmlNode::read("<r stat='ok'><getpoll><poll><Q>" + question + "</Q>" +
                           ("<O>" + option + "</O>").repeated(options) + "</poll></getpoll></r>"),
            PollPaper::MustBeOk);
        return paper ? paper->question.size() + paper->options.join(u'\n').size() : 0;
    };
    // This poll is kept whole: 300 letters, six options of 150 and the five line breaks that join
    // puts between them make 1205.
    EXPECT_EQ(letters(QByteArray(300, 'a'), QByteArray(150, 'b'), 6), 300 + 6 * 151 - 1);
    EXPECT_LT(letters(QByteArray(100'000, 'a'), QByteArray(1000, 'b'), 1000), 6100);
    EXPECT_LT(letters("a", "b", 100'000), 300);
    // Each sign is three bytes in UTF-8 but one UTF-16 unit, so either option would have 10'000
    // units if nothing were cut.
    EXPECT_LT(letters("a", QByteArray("\u26BD").repeated(10'000), 2), 500);
}

TEST(PollFetch, givesUpAfterFiveFailuresOfAnyKind)
{
    ManualScheduler time;
    FakeHttp http(time);
    people::PollFetch fetch(time, http);
    int retries = 0, givenUp = 0;
    fetch.onRetry = [&] { ++retries; };
    fetch.onGivenUp = [&] { ++givenUp; };
    fetch.onLoaded = [](const PollPaper&) { FAIL(); };
    // The request being answered is already counted, so case 1 is the first attempt. Each attempt
    // fails in another way: a refusal, no XML, an HTTP error, silence, and a reply without the
    // word ok.
    http.answer = [&](const HttpRequest&) -> std::optional<HttpReply> {
        switch (http.requests.size()) {
        case 1:
            return FakeHttp::page("<r stat='fail'/>");
        case 2:
            return FakeHttp::page("no document");
        case 3:
            return FakeHttp::page("gone", 404);
        case 4:
            return std::nullopt; // for ever
        default:
            return FakeHttp::page("<r/>");
        }
    };
    fetch.load(u"http://polls/api"_s, {u"1&2"_s, u"a b"_s, u"7"_s});
    // The minute has to cover the wait for the reply that never comes as well as the attempts
    // after it.
    time.advance(60s);
    EXPECT_EQ(http.requests.size(), 5u);
    // The first attempt is no retry, so five requests make four.
    EXPECT_EQ(retries, 4);
    EXPECT_EQ(givenUp, 1);
    // The & and the blank inside the values are encoded, otherwise "1&2" would be split into two
    // parameters. The first request carries rN=0.
    EXPECT_EQ(http.requests.front().url.toEncoded(),
              "http://polls/api?method=getpoll&acc=1%262&uc=a%20b&pid=7&rN=0");
}

#include "content/library/contentlibmediator.h"
#include "tests/support/fakeplatform.h"

#include <QUrlQuery>
#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

QByteArray files(int total, int perPage, const QByteArray& items, const QByteArray& path = {})
{
    return "<r><pg><c>" + QByteArray::number(total) + "</c><i>" + QByteArray::number(perPage) +
           "</i></pg><n p=\"" + path + "\">" + items + "</n></r>";
}

const QByteArray someFiles = R"(<i l="One.pdf" p="http://h.test/One.xml" t="pdf" st="2" v="3"/>
  <i l="Two.pptx" p="http://h.test/Two.xml" t="pptx" st="1"/><i l="Three.doc" p="x" t="doc" st="9"/>
  <i l="Four.zip" p="x" t="zip" st="2"/>)";

} // namespace

struct ContentLibrary : testing::Test
{
    ContentLibrary()
    {
        http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
            const QUrlQuery query(request.url);
            const bool isFolders = query.queryItemValue(u"t"_s) == "folder"_L1;
            question.clear();
            for (const auto& [name, value] : query.queryItems(QUrl::FullyDecoded))
                question.insert(name, value);
            if (failure)
                return failure;
            return FakeHttp::page(isFolders ? folders : reply);
        };
    }
    ContentLibMediator& open()
    {
        library = std::make_unique<ContentLibMediator>(
            http, ContentLibProxy::Account{u"http://api.test/content"_s, u"S1"_s, u"42"_s, u"secret"_s},
            [](const QString& key) { return key + u':'; },
            [this](int code, const QStringList& fields) {
                logs.append(QString::number(code) + fields.join(u'|'));
            },
            ContentLibMediator::Class{
                [this](const ContentInfo& file) { return used.contains(file.fileSource); },
                [this](const ContentInfo& file) { added.append(file.fileSource); }, [this] { ++questions; }});
        time.advance(100ms);
        return *library;
    }
    QStringList rows()
    {
        QStringList labels;
        QAbstractListModel& model = *library->tree()->rows();
        for (int row = 0; row < model.rowCount(); ++row)
            labels.append(model.data(model.index(row), Qt::UserRole).toString());
        return labels;
    }
    void tap(int folder)
    {
        library->tree()->tap(folder);
        time.advance(100ms);
    }

    ManualScheduler time;
    FakeHttp http{time};
    QByteArray folders = R"(<r><i l="Root" fid="1" fc="2">
        <i l="A" fid="2" fc="3"><i l="B" fid="3" fc="1"/></i><i l="Shared"/></i></r>)";
    QByteArray reply = files(4, 20, someFiles);
    std::optional<HttpReply> failure;
    QMap<QString, QString> question; // the last one
    QStringList logs, added;
    QSet<QString> used;
    int questions = 0;
    std::unique_ptr<ContentLibMediator> library;
};

TEST_F(ContentLibrary, walksThroughItsFolders)
{
    open();
    EXPECT_EQ(rows(), QStringList(u"Root"_s));
    tap(0);
    EXPECT_EQ(rows(), (QStringList{u"Root"_s, u"A"_s, u"Shared"_s}));
    tap(1);
    EXPECT_EQ(question[u"d"_s], u"A"_s);
    tap(2);
    EXPECT_EQ(question[u"d"_s], u"A\\B"_s);
    EXPECT_EQ(question[u"fid"_s], u"3"_s);
    EXPECT_EQ(library->list()->fileCount(), u"4"_s);
    tap(3); // the operator's own
    EXPECT_EQ(library->list()->fileCount(), QString());

    tap(0); // closes everything, and A comes back open
    EXPECT_EQ(rows(), QStringList(u"Root"_s));
    tap(0);
    EXPECT_EQ(rows(), (QStringList{u"Root"_s, u"A"_s, u"B"_s, u"Shared"_s}));
}

// The library knows a folder by its whole path, however little of a name is shown.
TEST_F(ContentLibrary, opensFoldersWithLongNames)
{
    const QString longName(300, u'n');
    folders.replace("l=\"A\"", "l=\"" + longName.toUtf8() + '"');
    open();
    tap(0);
    EXPECT_LE(rows()[1].size(), 200);
    tap(1);
    EXPECT_EQ(question[u"d"_s], longName);
    tap(2);
    EXPECT_EQ(question[u"d"_s], longName + u"\\B"_s);
}

TEST_F(ContentLibrary, asksForExactlyWhatTheUserTypes)
{
    open();
    library->search(u"  a&b=c + \u00e9\\ "_s);
    time.advance(100ms);
    EXPECT_EQ(question[u"method"_s], u"contentsearch"_s);
    EXPECT_EQ(question[u"t"_s], u"a&b=c + \u00e9\\"_s);
    EXPECT_EQ(question[u"i"_s], QString());
    EXPECT_TRUE(question.contains(u"rn"_s));
    for (const QString& line : logs)
        EXPECT_FALSE(line.contains(u"secret"_s));
    const auto before = http.requests.size();
    library->search(u"   "_s);
    EXPECT_EQ(http.requests.size(), before);
}

TEST_F(ContentLibrary, addsAFileOnceAndAsksBeforeItDoesSoAgain)
{
    open();
    library->add();
    for (int i = 1; i < 4; ++i)
        library->list()->tapFile(i); // none of them is ready
    EXPECT_FALSE(library->canAdd());
    library->list()->tapFile(0);
    library->add();
    EXPECT_EQ(added, QStringList(u"http://h.test/One.xml"_s));
    library->list()->tapFile(0); // it shows that it was added
    EXPECT_FALSE(library->canAdd());

    used.insert(u"http://h.test/One.xml"_s);
    library->refresh();
    time.advance(100ms);
    library->list()->tapFile(0);
    library->add();
    EXPECT_EQ(added.size(), 1);
    EXPECT_EQ(questions, 1);
    library->addAgain();
    library->addAgain(); // one answer, one file
    EXPECT_EQ(added.size(), 2);

    library->openAgain(); // the tab was deleted by mistake
    time.advance(100ms);
    library->list()->tapFile(0);
    EXPECT_TRUE(library->canAdd());
}

TEST_F(ContentLibrary, leadsBackFromASearchToTheFolderThatWasOpen)
{
    open();
    tap(0);
    tap(1);
    library->search(u"volcano"_s);
    time.advance(100ms);
    tap(1);
    EXPECT_EQ(question[u"d"_s], u"A"_s);
    EXPECT_EQ(library->searchText(), QString());
}

TEST_F(ContentLibrary, turnsPagesByButtonAndByPulling)
{
    reply = files(45, 20, someFiles);
    open();
    RHSList& list = *library->list();
    ASSERT_TRUE(list.isPagingNeeded());
    list.paging()->OnNextMouseClick();
    EXPECT_EQ(list.files()->rowCount(), 0);
    time.advance(100ms);
    EXPECT_EQ(question[u"i"_s], u"2"_s);

    const struct
    {
        double scroll;
        const char* page;
    } pulls[] = {{-20, "2"}, {-40, "1"}, {-40, "1"}, {300, "1"}, {340, "2"}, {340, "3"}, {340, "3"}};
    for (const auto& pull : pulls) {
        list.moveList(pull.scroll, 300); // where its last row is in sight
        list.releaseList();
        time.advance(100ms);
        EXPECT_EQ(question[u"i"_s], QString::fromLatin1(pull.page)) << pull.scroll;
    }
}

TEST_F(ContentLibrary, canBeUsedAgainWhateverGoesWrong)
{
    const HttpReply failures[] = {{HttpReply::NoAnswer},
                                  {HttpReply::TimedOut},
                                  FakeHttp::page("<no/>", 500),
                                  FakeHttp::page("no document")};
    for (const HttpReply& each : failures) {
        failure = each;
        open();
        EXPECT_FALSE(library->isBusy()) << each.outcome;
        EXPECT_EQ(library->content(), ContentLibMediator::Unreachable) << each.outcome;
        EXPECT_TRUE(library->isRefreshShown()) << each.outcome;
        failure.reset();
        library->refresh();
        time.advance(100ms);
        EXPECT_EQ(library->content(), ContentLibMediator::Files) << each.outcome;
    }
}

TEST_F(ContentLibrary, offersToAskForFoldersAgain)
{
    failure = FakeHttp::page("<no/>", 500);
    http.answer = [this](const HttpRequest& request) -> std::optional<HttpReply> {
        if (QUrlQuery(request.url).queryItemValue(u"t"_s) != "folder"_L1)
            return FakeHttp::page(reply);
        return failure ? *failure : FakeHttp::page(folders);
    };
    open();
    EXPECT_EQ(library->content(), ContentLibMediator::Files);
    EXPECT_TRUE(library->areFoldersMissing());
    EXPECT_TRUE(library->isRefreshShown());
    failure.reset();
    library->refresh();
    time.advance(100ms);
    EXPECT_EQ(rows(), QStringList(u"Root"_s));
    EXPECT_FALSE(library->isRefreshShown());
}

TEST_F(ContentLibrary, showsWhatWasAskedForLast)
{
    open();
    tap(0);
    library->refresh();
    library->tree()->tap(1); // before the new folders are here
    time.advance(100ms);
    EXPECT_EQ(question[u"d"_s], u"A"_s);
    EXPECT_EQ(library->tree()->selectedIndex(), 1);
    EXPECT_TRUE(library->isRefreshShown());
    library->refresh();
    library->search(u"volcano"_s);
    time.advance(100ms);
    EXPECT_EQ(question[u"t"_s], u"volcano"_s);
    EXPECT_EQ(rows(), QStringList(u"Root"_s)) << "the folders come all the same";
    EXPECT_FALSE(library->isBusy());
    tap(0);
    EXPECT_EQ(question[u"t"_s], u"files"_s) << "the first folder was not listed yet";
}

TEST_F(ContentLibrary, saysWhatIsEmpty)
{
    reply = files(0, 20, {});
    open();
    EXPECT_EQ(library->content(), ContentLibMediator::EmptyLibrary);
    tap(0);
    tap(1);
    EXPECT_EQ(library->list()->message(), u"emptyFolderText:A\""_s);
    library->search(u"x"_s);
    time.advance(100ms);
    EXPECT_EQ(library->list()->message(), u"emptySearchText:x\""_s);
    EXPECT_EQ(library->content(), ContentLibMediator::NoResult);
}

TEST(PagingComponent, movesItsNumbersAlong)
{
    PagingComponent paging;
    paging.CreateDisplay(200, 20, 3);
    const struct
    {
        int tap;
        QList<int> numbers;
        bool previous;
    } rows[] = {{3, {2, 3, 4}, true}, {2, {1, 2, 3}, false}, {2, {1, 2, 3}, false}};
    for (const auto& row : rows) {
        paging.tapNumber(row.tap);
        EXPECT_EQ(paging.currentPage(), row.tap);
        EXPECT_EQ(paging.numbers(), row.numbers);
        EXPECT_EQ(paging.isPrevButtonEnabled(), row.previous);
    }
}

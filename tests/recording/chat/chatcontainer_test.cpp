#include "recording/chat/chatcontainer.h"
#include "tests/support/printing.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

// A class whose second tab has chat of its own and some from before.
class RecordedChat : public testing::Test
{
protected:
    void write(int lines, const QString& earlier = u"chat_2"_s)
    {
        QString records;
        for (int i = 1; i <= lines; ++i)
            records +=
                u"<s s='chat' t='%1'>&lt;p&gt;&lt;span&gt;line %2&lt;/span&gt;&lt;/p&gt;</s>"_s.arg(i * 1000)
                    .arg(i);
        setTab(u"<t ch='%1'>%2</t>"_s.arg(earlier, records));
        const auto page = [](const char* text) {
            return XmlNode::read(QByteArray(text)).value_or(XmlNode());
        };
        documents = {{u"chat_1"_s, page("<r>&lt;p&gt;oldest&lt;/p&gt;&lt;p&gt;older&lt;/p&gt;</r>")},
                     {u"chat_2"_s, page("<r><p>old</p></r>")},
                     {u"chat_3"_s, page("<r><p>later</p></r>")}};
    }
    void setTab(const QString& tab)
    {
        const auto root = XmlNode::read(u"<r et='9000000'>%1</r>"_s.arg(tab).toUtf8());
        ASSERT_TRUE(root);
        session = Session::read(*root);
    }
    void jumpTo(size_t line)
    {
        const Tab& tab = session.tabs.front();
        chat.open(tab);
        for (size_t i = 0; i < line; ++i)
            chat.apply(tab.records[i]);
        chat.show(Time(line * 1000));
    }
    void playTo(size_t line)
    {
        const Tab& tab = session.tabs.front();
        jumpTo(0);
        for (size_t i = 0; i < line; ++i) {
            chat.apply(tab.records[i]);
            chat.show(tab.records[i].time());
        }
    }
    QStringList shown() const // from top to bottom
    {
        QStringList lines;
        for (int row = chat.rowCount() - 1; row >= 0; --row)
            lines.append(chat.data(chat.index(row), Qt::UserRole).toString());
        return lines;
    }

    Session session;
    ChatContainer::Documents documents;
    ChatContainer chat{documents, u"(missing)"_s};
};

} // namespace

TEST_F(RecordedChat, showsTheSameLinesHoweverOneGetsThere)
{
    write(250);
    playTo(250);
    EXPECT_FALSE(chat.hasMore());
    const QStringList played = shown();
    EXPECT_EQ(played.mid(0, 4), (QStringList{u"oldest"_s, u"older"_s, u"old"_s, u"line 1"_s}));
    EXPECT_EQ(played.size(), 253);
    const QString told = chat.describe();

    jumpTo(250);
    EXPECT_EQ(chat.describe(), told);
    EXPECT_EQ(shown(), played.sliced(153));
    chat.moreMsgs_loadHandler();
    EXPECT_EQ(shown(), played.sliced(53));
    chat.moreMsgs_loadHandler();
    EXPECT_EQ(shown(), played);
    EXPECT_FALSE(chat.hasMore());
}

TEST_F(RecordedChat, beginsWithItsNewestPageAlsoAfterAJumpForwards)
{
    write(400);
    playTo(10);
    const Tab& tab = session.tabs.front();
    chat.beginAnew(); // within the tab: only what lies between is applied
    for (size_t i = 10; i < 400; ++i)
        chat.apply(tab.records[i]);
    chat.show({});
    EXPECT_EQ(chat.rowCount(), 100);
    EXPECT_TRUE(chat.hasMore());
}

TEST_F(RecordedChat, pagesOnlyForMoreThanOneLine)
{
    const struct
    {
        const char* why;
        int lines;
        QString earlier;
        int rows; // at first
    } rows[] = {{"a hundred and what was before", 100, u"chat_1"_s, 102},
                {"one more: the earlier ones wait, too", 101, u"chat_1"_s, 100},
                {"one line alone doesn't wait", 101, {}, 101},
                {"two do", 102, {}, 100},
                {"a page that nobody named", 1, u"chat"_s, 1},
                {"pages that are missing", 1, u"chat_99999999"_s, 5},
                {"nobody has said anything", 0, {}, 0}};
    for (const auto& row : rows) {
        write(row.lines, row.earlier);
        jumpTo(size_t(row.lines));
        EXPECT_EQ(chat.rowCount(), row.rows) << row.why;
        EXPECT_EQ(chat.hasMore(), row.rows < row.lines) << row.why;
    }
}

TEST_F(RecordedChat, tellsWherePagesCouldNotBeLoaded)
{
    write(1, u"chat_3"_s);
    documents[u"chat_1"_s] = documents[u"chat_2"_s] = {};
    jumpTo(1);
    EXPECT_EQ(shown(), (QStringList{u"(missing)"_s, u"later"_s, u"line 1"_s}));
}

TEST_F(RecordedChat, readsEveryFormOfALine)
{
    setTab(uR"(<t><s s="chat" t="1">&lt;p&gt;one~*~two&lt;/p&gt;</s>
        <s s="chat" t="2"><p>nested <span fontWeight="bold">words</span></p></s>
        <s s="chat" t="3">chat_1 is no page</s>
        <s s="chat" t="4">5 &lt; 7 ~*~ and &amp;</s>
        <s s="p" t="5">no chat</s></t>)"_s);
    jumpTo(5);
    EXPECT_EQ(shown(),
              (QStringList{u"one\ntwo"_s, u"nested words"_s, u"chat_1 is no page"_s, u"5 < 7 \n and &"_s}));

    const QString pile = u"a"_s + QString(1000, QChar(0x301)); // over the lines above
    setTab(u"<t><s s='chat' t='1'><p>%1</p></s></t>"_s.arg(pile));
    jumpTo(1);
    EXPECT_EQ(shown(), QStringList{pile.left(9)});
}

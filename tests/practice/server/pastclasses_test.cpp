/*
 * Puts past classes into the practice room and opens them over its http service as a player of
 * recordings does. The way leads from the code of a class to its bucket, from there to the
 * configuration, and from that to the list of documents and each document in it. The tests then
 * check that the documents agree with each other, with the lesson they were made from and with the
 * recorded streams. Since open also stores the configuration in the fixture, streams can be played
 * only after it.
 */
#include "media/engine.h"
#include "media/picture.h"
#include "media/standins.h"
#include "net/xml.h"
#include "recording/documents/configuration.h"
#include "recording/documents/session.h"
#include "visit.h"

#include <QUrl>

using recording::Session;

namespace {

// Somebody who opens the recording of a past class, as far as its documents and streams go.
class PastClassesTest : public testing::Test
{
protected:
    // The answer has to come within the second that passes here. Any status but 200 gives nothing,
    // so callers can tell a lost document from an empty one.
    std::optional<XmlNode> fetch(const HttpRequest& request)
    {
        HttpReply reply;
        room.http().sendDetached(request, [&](const HttpReply& answer) { reply = answer; });
        time.advance(1s);
        return reply.status == 200 ? XmlNode::read(reply.body) : std::nullopt;
    }
    // A request that fails gives an empty node, so the failure shows in the expectations on its
    // children and attributes.
    XmlNode ask(const QString& method, const QList<std::pair<QString, QString>>& form)
    {
        return fetch({HttpRequest::Post, QUrl(u"http://127.0.0.1/RestService.ashx?method="_s + method), form})
            .value_or(XmlNode());
    }
    // All that a recording consists of, by name.
    QHash<QString, XmlNode> open(const QString& code)
    {
        const XmlNode bucket = ask(u"recordingbucket"_s, {{u"sc"_s, code}}).child("recordingbucket");
        EXPECT_EQ(bucket.attribute("st"), "true");
        const QString location = bucket.text().section(u'/', 0, -2);
        configuration = recording::Configuration::read(
            fetch({.url = QUrl(location + "/VCRecConfig1.0.xml?n=1"_L1)}).value_or(XmlNode()));
        const QString base = configuration.documents;
        QHash<QString, XmlNode> documents;
        const auto list = fetch({.url = QUrl(base + code + "_Embed.xml"_L1)}).value_or(XmlNode());
        for (const auto& each : recording::Resource::readAll(list)) {
            // A document that is listed but cannot be fetched is left out without a failure. The
            // test of lost documents counts on this.
            if (const auto document = fetch({.url = QUrl(base + each.path)}))
                documents.insert(each.name, *document);
        }
        return documents;
    }

    ManualScheduler time;
    // The room is constructed with the scheduler, so time has to be declared before it.
    PracticeRoom room{time};
    recording::Configuration configuration;
};

} // namespace

TEST_F(PastClassesTest, leadFromTheirLinkToAllDocuments)
{
    const Lesson& lesson = room.addPastClass(pastlessons::triangles());
    const XmlNode answer = ask(u"resolveurl"_s, {{u"cu"_s, room.recordingLink(lesson)}}).descendant("rl");
    EXPECT_EQ(answer.attribute("ir") + answer.attribute("cs") + answer.attribute("rs"), "t22");
    EXPECT_EQ(ask(u"pastclasslist"_s, {}).descendant("tl").text(), lesson.plan().title);

    // The code comes from the resolved link and not from the lesson, so the whole way from the
    // link to the documents is tested.
    const auto documents = open(answer.child("sc").text());
    const Session session = Session::read(documents[u"session"_s]);
    std::vector<recording::Tab::Content> contents;
    for (const recording::Tab& tab : session.tabs)
        contents.push_back(tab.content);
    using enum recording::Tab::Content;
    EXPECT_EQ(contents, (std::vector{Board, Presentation, Document, Board}));
    // The class comes back to its first board, which still holds what was drawn on it.
    EXPECT_FALSE(documents[session.tabs.back().previousContent].children("s").empty());
}

TEST_F(PastClassesTest, areWholeWhateverTheyTell)
{
    using namespace pastlessons;
    for (const PastLesson& past : {triangles(), quiz(), everything(), olderSlides(), longDay(6000)}) {
        SCOPED_TRACE(past.title.toStdString());
        const auto documents = open(room.addPastClass(past).plan().code);
        const Session session = Session::read(documents[u"session"_s]);
        EXPECT_EQ(session.length, past.length);
        // Works in both directions: a class of the kind Chat must not have this document, and
        // every other one must.
        EXPECT_EQ(session.kind == Session::Chat, !documents.contains(u"mediaSync"_s));
        recording::Time last{0};
        for (const recording::Tab& tab : session.tabs) {
            EXPECT_LT(tab.start, tab.end);
            // A tab may do without a chat, an earlier content or a source, but one that it names
            // has to exist.
            EXPECT_TRUE(tab.chat.isEmpty() || documents.contains(tab.chat)) << tab.chat.toStdString();
            EXPECT_TRUE(tab.previousContent.isEmpty() || documents.contains(tab.previousContent));
            EXPECT_TRUE(tab.source.isEmpty() || fetch({.url = QUrl(tab.source)})) << tab.source.toStdString();
            for (const recording::EventRecord& record : tab.records)
                EXPECT_TRUE(record.time() >= tab.start && record.time() <= tab.end) << record.time().count();
            // Tabs without records leave the time of an earlier tab standing, so an empty last tab
            // does no harm.
            if (!tab.records.empty())
                last = tab.records.back().time();
        }
        // In a class of 60 minutes the last record has to come after minute 40.
        EXPECT_GT(last, session.length * 2 / 3) << "something happens until the end";
    }
}

TEST_F(PastClassesTest, playWhoeverSpoke)
{
    const auto streams = open(room.addPastClass(pastlessons::triangles()).plan().code)[u"mediaSync"_s];
    const XmlNode second = streams.children("m")[1];
    const auto connection = rtmp::makeConnection(time, room.connector());
    // The address of the streams is known only because open has read the configuration above.
    connection->connect(configuration.streams, {});
    media::StandIns hardware(time);
    const auto engine = media::makeEngine(time, room.http(), hardware);
    time.advance(1s);
    const auto player = engine->player(connection->stream());
    player->play("flv:"_L1 + second.attribute("m"));
    time.advance(5s);
    // People's clocks tell the time of the class.
    const auto shown = media::StandIns::readTime(player->picture().image());
    // The clock in the picture shows class time, while the player counts from the start of its
    // stream. For a stream that starts at 30,000 ms, a player at 4,800 ms should show 34,800, give
    // or take 100.
    EXPECT_NEAR(shown.value_or(-1), double(player->time().count()) + second.attribute("st").toDouble(), 100);
}

TEST_F(PastClassesTest, keepTheirSpeakersWhenAnotherOneIsOpened)
{
    // Both classes are opened before either is checked, so streams of the first that the second
    // replaced would be noticed.
    const auto first = open(room.addPastClass(pastlessons::triangles()).plan().code)[u"mediaSync"_s];
    const auto second = open(room.addPastClass(pastlessons::olderSlides()).plan().code)[u"mediaSync"_s];
    for (const XmlNode& streams : {first, second}) {
        const XmlNode speaker = streams.children("m").front();
        // Both attributes can be lists with commas, and their first entries belong together: "a,b"
        // with "1200,800" means that a lasts 1200 ms.
        const auto recorded = room.recorded().find(speaker.attribute("m").section(u',', 0, 0));
        ASSERT_TRUE(recorded);
        EXPECT_EQ(recorded->length.count(), speaker.attribute("d").section(u',', 0, 0).toInt());
    }
}

TEST_F(PastClassesTest, missWhatIsLost)
{
    const QString code = room.addPastClass(pastlessons::triangles()).plan().code;
    const auto all = open(code);
    room.lose(u"mediaSync"_s);
    EXPECT_EQ(open(code).size(), all.size() - 1);
    // The loss can be undone, and opening the class again then finds as many documents as at
    // first.
    room.lose(u"mediaSync"_s, false);
    EXPECT_EQ(open(code).size(), all.size());
}

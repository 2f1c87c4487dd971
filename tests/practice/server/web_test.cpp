#include "net/xml.h"
#include "visit.h"

#include <QImage>

namespace {

class Web : public testing::Test
{
protected:
    HttpReply fetch(const HttpRequest& request)
    {
        HttpReply reply;
        room.http().sendDetached(request, [&](const HttpReply& answer) { reply = answer; });
        time.advance(31s);
        return reply;
    }
    HttpReply get(const QString& address) { return fetch({.url = QUrl(address)}); }
    HttpReply post(const QString& path, const QList<std::pair<QString, QString>>& form)
    {
        return fetch({HttpRequest::Post, QUrl(u"http://127.0.0.1"_s + path), form});
    }
    XmlNode ask(const QString& method, const QList<std::pair<QString, QString>>& form)
    {
        const auto root = XmlNode::read(post(u"/RestService.ashx?method="_s + method, form).body);
        EXPECT_TRUE(root) << method.toStdString();
        return root.value_or(XmlNode());
    }

    ManualScheduler time;
    PracticeRoom room{time};
};

} // namespace

TEST_F(Web, signsInAndListsTheClassesInPages)
{
    const Account& ann = room.school().addAccount(u"Ann"_s, u"Lee"_s, u"secret"_s);
    for (int day = 1; day <= 26; ++day)
        room.school().addLesson({.title = u"Day %1"_s.arg(day), .start = time.wallClock().addDays(day)});

    EXPECT_EQ(ask(u"authenticate"_s, {{u"un"_s, ann.login}, {u"pd"_s, u"wrong"_s}}).attribute("st"), "fail");
    const XmlNode user =
        ask(u"authenticate"_s, {{u"un"_s, ann.login}, {u"pd"_s, u"secret"_s}}).child("authenticate");
    EXPECT_EQ(user.child("fn").text(), "Ann");

    const QString id = user.child("ud").text();
    const XmlNode page =
        ask(u"classlist"_s, {{u"ud"_s, id}, {u"si"_s, u"21"_s}}).child("classlist").child("rl");
    EXPECT_EQ(page.attribute("tr"), "27");
    ASSERT_EQ(page.children("rc").size(), 7u);
    const QString code = page.child("rc").child("sc").text();
    EXPECT_EQ(page.child("rc").child("ia").text(), "1");
    ask(u"addattendee"_s, {{u"ud"_s, id}, {u"sc"_s, code}});
    EXPECT_EQ(ask(u"classlist"_s, {{u"ud"_s, id}, {u"si"_s, u"21"_s}}).descendant("rc").child("ia").text(),
              "2");
    EXPECT_EQ(ask(u"pastclasslist"_s, {{u"ud"_s, id}}).child("classlist").attribute("st"), "false");
    EXPECT_EQ(
        ask(u"flashvars"_s, {{u"ud"_s, id}, {u"sc"_s, code}, {u"isp"_s, u"1"_s}}).descendant("ut").text(),
        "a")
        << "saying so makes no presenter";
}

TEST_F(Web, tellsWhatBecameOfAClassByTheLinkToItsRecording)
{
    auto& held = room.school().addLesson(
        {.title = u"Held"_s, .start = time.wallClock(), .recording = LessonPlan::Recorded});
    auto& missed = room.school().addLesson({.title = u"Missed"_s, .start = time.wallClock().addDays(-1)});
    const auto state = [&](const Lesson& lesson) {
        const XmlNode list = ask(u"resolveurl"_s, {{u"cu"_s, room.recordingLink(lesson)}}).descendant("rl");
        return list.attribute("ir") + list.attribute("cs") + list.attribute("rs");
    };
    EXPECT_EQ(state(held), "t02");
    held.end();
    EXPECT_EQ(state(held), "t22");
    EXPECT_EQ(state(missed), "t30");
}

TEST_F(Web, failsOnceOnRequest)
{
    const QList<std::pair<QString, QString>> link{{u"cu"_s, room.attendeeLink()}};
    room.failNext(u"resolveurl"_s, u"InValidDifferentAttendeeIDInSecureURL"_s);
    const XmlNode failure = ask(u"resolveurl"_s, link);
    EXPECT_EQ(failure.child("err").attribute("msg"), "InValidDifferentAttendeeIDInSecureURL");
    EXPECT_FALSE(failure.child("rl").child("rc").child("aem").text().isEmpty());
    EXPECT_EQ(ask(u"resolveurl"_s, link).attribute("st"), "ok");
    post(u"/control/break"_s, {{u"path"_s, u"/content"_s}, {u"status"_s, u"500"_s}});
    EXPECT_EQ(get(u"http://127.0.0.1/content?t=folder"_s).status, 500);
    EXPECT_EQ(get(u"http://127.0.0.1/content?t=folder"_s).status, 200);
}

TEST_F(Web, letsTheMemberOfASocialNetworkIn)
{
    const QString dialog = u"http://127.0.0.1/dialog/oauth?redirect_uri="_s;
    EXPECT_EQ(get(dialog + u"http://elsewhere/"_s).status, 400);
    const QString page = QString::fromUtf8(get(dialog + u"fb12://authorize"_s).body);
    const QString token = page.section(u"access_token="_s, 1).section(u'&', 0, 0);
    EXPECT_TRUE(page.contains("href=\"fb12://authorize#access_token="_L1 + token));
    const QUrl profile(u"http://127.0.0.1/me"_s);
    EXPECT_EQ(fetch({.url = profile, .token = "guess"}).status, 401);
    EXPECT_THAT(fetch({.url = profile, .token = token.toLatin1()}).body.toStdString(),
                testing::HasSubstr("Rivers"));
    EXPECT_EQ(
        ask(u"fblogin"_s, {{u"fi"_s, u"name,Sam|accessToken,"_s + token + u'|'}}).descendant("fn").text(),
        "Sam");
    EXPECT_EQ(ask(u"fblogin"_s, {{u"fi"_s, u"name,Sam|accessToken,|"_s}}).attribute("st"), "fail");
}

TEST_F(Web, servesEveryPageOfWhatTheLibraryLists)
{
    const QString library = u"http://127.0.0.1/content?method=contentlibrary&sc=1"_s;
    const XmlNode top = *XmlNode::read(get(library + u"&t=folder"_s).body);
    ASSERT_EQ(top.child("i").attribute("l"), "Library");
    int checked = 0;
    for (const QString& folder : {u""_s, u"Mathematics"_s, u"Mathematics%5CCards"_s, u"Handouts"_s}) {
        const XmlNode files = *XmlNode::read(get(library + u"&t=files&i=1&d="_s + folder).body);
        for (const XmlNode& file : files.child("n").children()) {
            const QString address = file.attribute("p");
            if (file.attribute("st") != "2"_L1 || address.contains("playerlocal"_L1))
                continue;
            const auto document = XmlNode::read(get(address).body);
            ASSERT_TRUE(document) << address.toStdString();
            const auto pages = document->child("slides").children("slide");
            EXPECT_EQ(QString::number(pages.size()), file.attribute("n"));
            const bool isPresentation = file.attribute("t").contains("pp"_L1);
            const QString last = isPresentation
                                     ? address.chopped(4) + u"-slide%1_960,720.jpg"_s.arg(pages.size())
                                     : pages.back().child("fileurl").text();
            EXPECT_GE(QImage::fromData(get(last).body).width(), isPresentation ? 960 : 595)
                << last.toStdString();
            ++checked;
        }
    }
    EXPECT_GT(checked, 25);
    EXPECT_EQ(get(u"http://127.0.0.1/library/../../etc/passwd"_s).status, 404);
    EXPECT_EQ(get(u"http://127.0.0.1/library/Triangles-slide99_960,720.jpg"_s).status, 404);
}

TEST_F(Web, convertsAPresentationSlideBySlide)
{
    const QString folder = u"http://127.0.0.1/library/playerlocal/Fractions, just uploaded/"_s;
    const auto slides = [&] {
        const HttpReply document = get(folder + u"slides/Fractions, just uploaded.xml"_s);
        return XmlNode::read(document.body)->child("slides").children("slide").size();
    };
    EXPECT_EQ(XmlNode::read(get(folder + u"Fractions, just uploaded.xml"_s).body)->attribute("ts"), "9");
    const size_t first = slides();
    EXPECT_LT(first, 9u);
    time.advance(1min);
    EXPECT_EQ(slides(), 9u);
}

TEST_F(Web, stopsAnsweringOnRequestButStillObeys)
{
    post(u"/control/silence"_s, {});
    EXPECT_EQ(get(u"http://127.0.0.1/publicip"_s).outcome, HttpReply::TimedOut);
    Visit ann(time, room);
    ann.mate.main().connect("rtmp://127.0.0.1/CPool1/"_L1 + room.lesson().plan().code, {Record()});
    time.advance(5s);
    EXPECT_FALSE(ann.mate.main().isConnected());
    post(u"/control/silence"_s, {{u"on"_s, u"0"_s}});
    EXPECT_EQ(get(u"http://127.0.0.1/publicip"_s).body, "127.0.0.1");
}

TEST_F(Web, saysWhyATestControlDoesNothing)
{
    EXPECT_THAT(get(u"http://127.0.0.1/control/"_s).body.toStdString(),
                testing::HasSubstr("break path status [body]"));
    EXPECT_EQ(post(u"/control/break"_s, {{u"status"_s, u"500"_s}}).body, "break needs the field \"path\"\n");
    EXPECT_EQ(get(u"http://127.0.0.1/publicip"_s).status, 200) << "nothing was broken";
    const QList<std::pair<QString, QString>> ann{{u"user"_s, u"Ann"_s}};
    EXPECT_EQ(post(u"/control/drop"_s, ann).status, 404);
    Visit visit(time, room);
    visit.mate.join(room.attendeeLink(), u"Ann"_s);
    time.advance(5s);
    EXPECT_EQ(post(u"/control/drop"_s, ann).status, 200);
    for (const char* film : {"Volcanoes", "Nothing"})
        EXPECT_EQ(post(u"/control/open"_s, {{u"file"_s, QLatin1String(film)}}).status, 404) << film;
    EXPECT_EQ(post(u"/control/open"_s, {{u"file"_s, u"Triangles"_s}}).status, 200);
}

TEST_F(Web, sendsAClientToAnotherStreamingServerOnce)
{
    post(u"/control/redirect"_s, {{u"address"_s, u"10.0.0.9"_s}});
    QStringList addresses;
    for (int i = 0; i < 2; ++i) {
        const auto streaming = rtmp::makeConnection(time, room.connector());
        streaming->onCall = [&](const QString&, const ValueList& arguments) {
            addresses.append(arguments.at(0).toText());
            return Value();
        };
        streaming->connect("rtmp://localhost/SPool1/"_L1 + room.lesson().plan().code, {Record()});
        time.settle();
    }
    EXPECT_EQ(addresses, QStringList({u"10.0.0.9"_s, u"localhost"_s}));
}

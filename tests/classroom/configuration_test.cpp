#include "classroom/configuration.h"
#include "classroom/documentloader.h"
#include "tests/support/fakeplatform.h"

#include <cmath>
#include <gtest/gtest.h>

namespace {

ClassroomConfiguration configuration(const char* text)
{
    return ClassroomConfiguration::read(*XmlNode::read(text), ConfigurationFields(FakePlatform().settings));
}

// Asks a web that gives every request the same answer.
struct Loading
{
    explicit Loading(HttpReply reply)
    {
        web.latency = 0ms;
        web.answer = [this, reply = std::move(reply)](const HttpRequest&) {
            at.push_back(time.now());
            return reply;
        };
        loader.onGivenUp = [this] { ++givenUp; };
        loader.load();
        time.advance(10s);
    }
    ManualScheduler time;
    FakeHttp web{time};
    DocumentLoader loader{time, web, "https://host/Dev.xml"};
    std::vector<Scheduler::Duration> at;
    int givenUp = 0;
};

} // namespace

TEST(ClassroomConfiguration, readsWhatIsThereAndForgetsTheRest)
{
    const auto full = configuration(
        "<any><api><poll> https://polls/ </poll><cpLmt cnt='3' lmt='90'/><sxtnNn>0</sxtnNn>"
        "<d2Server>two</d2Server><s2Server>stream</s2Server><route53>1</route53><strmSC>true</strmSC>"
        "<txtLg>1</txtLg><sfmsf>4</sfmsf><ssServer>2</ssServer></api>"
        "<cntnt><prtcl>0</prtcl><omw>http://a/</omw></cntnt></any>");
    EXPECT_EQ(full.state.pollApiBasePath, "https://polls/");
    EXPECT_EQ(full.state.cpUserCount, 3);
    EXPECT_FALSE(full.state.isSixteenNine);
    EXPECT_EQ(full.state.D2FMSIP, "two");
    EXPECT_TRUE(full.routeByDomain);
    EXPECT_FALSE(full.state.getStrmSChnge()) << "only 1 is on";
    EXPECT_TRUE(full.state.getTxtLogs());
    EXPECT_EQ(full.ticksToFailover, 4);
    EXPECT_EQ(full.state.ssServerIndex, "2");
    EXPECT_EQ(full.state.getProtocol(), "http://");
    EXPECT_EQ(full.state.getomw(), "http://a/");

    const auto empty = configuration("<any/>");
    EXPECT_EQ(empty.state.getProtocol(), "https://");
    EXPECT_TRUE(empty.state.isSixteenNine);
    EXPECT_EQ(empty.state.cpUserCount, 0);
    EXPECT_EQ(empty.ticksToFailover, 0);
    EXPECT_EQ(empty.state.ssServerIndex, "");

    EXPECT_TRUE(std::isnan(configuration("<a><api><sfmsf>soon</sfmsf></api></a>").ticksToFailover));
}

TEST(CameraSettings, keepTheirOrder)
{
    const auto settings = readCameraSettings(*XmlNode::read(
        "<c hdw='1' hdh='2' h264fps='4' hdfps='5' hdbd='6' h264bd='7' h264w='8' h264h='9' hddtbd='10'"
        " hdadbd='11' h264dtbd='12' h264adbd='13'>"
        "<norhd><popin><popInHD width='320' height='240' quality='80' bandwidth='200'/></popin></norhd>"
        "<norhd><popin><popInHD width='160' height='120' quality='70' fps='8' "
        "bandwidth='100'/></popin></norhd>"
        "</c>"));
    EXPECT_EQ(settings.getLowBandwidthMatrix(),
              (std::vector<double>{1, 2, 0, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}));
    EXPECT_EQ(settings.getPopInHDMatrix(),
              (CameraSettings::Modes{{320, 240, 80, 0, 200}, {160, 120, 70, 8, 100}}));
    EXPECT_TRUE(settings.getMaxH264Matrix().empty());
}

TEST(DocumentLoader, asksSixTimesAndThenSaysSo)
{
    const Loading test({HttpReply::NoAnswer});
    ASSERT_EQ(test.at.size(), 6u);
    EXPECT_EQ(test.at[5] - test.at[0], 2500ms);
    EXPECT_EQ(test.web.requests[1].url, QUrl("https://host/Dev.xml?n=500"));
    EXPECT_EQ(test.givenUp, 1);
}

TEST(DocumentLoader, doesNotAskAgainForRubbish)
{
    const Loading test({HttpReply::Answered, 200, {}, "not xml at all <"});
    EXPECT_EQ(test.at.size(), 1u);
    EXPECT_EQ(test.givenUp, 1);
}

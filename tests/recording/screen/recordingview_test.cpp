#include "recording/screen/recordingview.h"

#include "tests/entry/entryworld.h"

using namespace Qt::StringLiterals;
using namespace recording;

namespace {

struct Screen : EntryWorld
{
    static QByteArray place(const QByteArray& file)
    {
        return "<r st='OK'><recordingbucket st='True'>" + file + "</recordingbucket></r>";
    }
    void open(std::vector<QByteArray> answers)
    {
        replies[u"recordingbucket"_s] = std::move(answers);
        view = std::make_unique<RecordingView>(host, u"r7"_s, [](Playback&) { return Parts(); });
        QObject::connect(view.get(), &RecordingView::left, [this] { ++left; });
        time.advance(50ms);
    }
    std::unique_ptr<RecordingView> view;
    int left = 0;
};

TEST(RecordingView, playsFromWhereTheRecordingIsStored)
{
    Screen screen;
    screen.open({{}, "<r st='fail'/>", "<r st='odd'/>", Screen::place("http://store/a/b/r7.xml")});
    EXPECT_TRUE(screen.view->isBusy());
    EXPECT_FALSE(screen.view->recording());
    screen.time.advance(3 * RecordingView::locationPause + 100ms);
    ASSERT_TRUE(screen.view->recording());
    EXPECT_FALSE(screen.view->isBusy());
    EXPECT_EQ(screen.lastForm(u"recordingbucket"_s), u"sc=r7"_s);
    EXPECT_EQ(screen.lastForm(u"registerview"_s), u"sc=r7 ud=0"_s);
    EXPECT_TRUE(
        std::any_of(screen.http.requests.begin(), screen.http.requests.end(), [](const auto& request) {
            return request.url.toString().startsWith(u"http://store/a/b/VCRecConfig1.0.xml?n="_s);
        }));
}

TEST(RecordingView, saysWhyItLeaves)
{
    const struct
    {
        QByteArray answer;
        int asked;
        QString message;
    } rows[] = {
        {{}, RecordingView::locationTries, u"DVSomeErr"_s},
        {Screen::place(""), 1, u"DVCouldNotPlayRec"_s},
        {Screen::place("nowhere"), 1, u"DVCouldNotPlayRec"_s},
        {Screen::place("http://store/r7.xml"), 1, u"DVCouldNotPlayRec"_s}, // and nothing is there
    };
    for (const auto& row : rows) {
        Screen screen;
        screen.open({row.answer});
        for (int second = 0; second < 30 && screen.view->strip()->text().isEmpty(); ++second)
            screen.time.advance(1s);
        EXPECT_EQ(screen.view->strip()->text(), row.message);
        EXPECT_EQ(screen.count(u"recordingbucket"_s), row.asked);
        EXPECT_EQ(screen.left, 0);
        screen.time.advance(1min);
        EXPECT_EQ(screen.left, 1);
    }
}

// Nobody looks at a wheel that turns for minutes and knows why.
TEST(RecordingView, saysThatTheLineIsDead)
{
    Screen screen;
    screen.replies[QString()] = {"<c><httpbasepath>http://store/</httpbasepath></c>",
                                 "<r><resourse name='session' path='session'/></r>",
                                 "<s et='600000'><t et='600000'/></s>" + QByteArray(200'000, ' ')};
    const auto answer = screen.http.answer;
    bool isDead = true;
    screen.http.answer = [&](const HttpRequest& request) { return isDead ? std::nullopt : answer(request); };
    screen.http.perSecond = 10'000;
    screen.open({Screen::place("http://store/r7.xml")});
    EXPECT_FALSE(screen.view->notice()->isShown());
    screen.time.advance(RecordingView::longestSilence);
    EXPECT_TRUE(screen.view->notice()->isShown());
    EXPECT_EQ(screen.view->notice()->strMainMsg(), u"connectionLost"_s);
    isDead = false;
    screen.time.advance(35s);
    EXPECT_FALSE(screen.view->notice()->isShown()) << "it is slow, and all comes";
    ASSERT_TRUE(screen.view->recording());
    EXPECT_EQ(screen.view->recording()->state(), Recording::Loading);
    screen.time.advance(30s);
    EXPECT_EQ(screen.view->recording()->state(), Recording::Ready);
    screen.time.advance(1min);
    EXPECT_FALSE(screen.view->notice()->isShown());
}

// A system that took the program to the background may have taken its sound, too.
TEST(RecordingView, beginsToPlayAnewWhenTheProgramIsBroughtBack)
{
    Screen screen;
    screen.replies[QString()] = {"<c><httpbasepath>http://store/</httpbasepath></c>",
                                 "<r><resourse name='session' path='session'/></r>",
                                 "<s et='600000'><t et='600000'/></s>"};
    screen.open({Screen::place("http://store/r7.xml")});
    screen.time.advance(1s);
    Recording& recording = *screen.view->recording();
    ASSERT_TRUE(recording.isPlaying());
    int pauses = 0;
    QObject::connect(&recording, &Recording::changed, [&] { pauses += recording.isPlaying() ? 0 : 1; });
    const auto bringBack = [&] {
        emit screen.system.linkReceived({});
        screen.time.advance(1s);
    };
    bringBack(); // the start that led here
    EXPECT_EQ(pauses, 0);
    bringBack();
    EXPECT_EQ(pauses, 1);
    EXPECT_TRUE(recording.isPlaying());
    recording.playPauseClickHandler();
    bringBack();
    EXPECT_FALSE(recording.isPlaying()) << "who has paused it finds it paused";
}

TEST(RecordingView, asksBeforeItLeaves)
{
    Screen screen;
    screen.open({Screen::place("http://store/r7.xml")});
    EXPECT_FALSE(screen.view->backPressed()); // there is no such key
    screen.view->exitPressed();
    EXPECT_EQ(screen.alert.message(), u"DVExitRec"_s);
    screen.alert.pressSecond();
    EXPECT_EQ(screen.left, 0);
    screen.view->exitPressed();
    screen.alert.pressFirst();
    EXPECT_EQ(screen.left, 1);
    screen.time.advance(1min); // the missing configuration would lead out, too
    EXPECT_EQ(screen.left, 1);
}

TEST(RecordingView, takesItsQuestionAlong)
{
    Screen screen;
    screen.open({Screen::place("http://store/r7.xml")});
    screen.view->exitPressed();
    screen.time.advance(1min); // nothing can be played
    ASSERT_EQ(screen.left, 1);
    screen.view.reset();
    EXPECT_FALSE(screen.alert.isOpen());
}

} // namespace

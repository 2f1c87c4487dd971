/*
 * Measures how the attendee list, the raised hands and the chat bear large numbers of people and
 * messages. The list and the chat are shown in real Qt Quick windows, drawn offscreen by the
 * software renderer, while the hands are measured without a window. Chat and hands work on shared
 * objects in memory and a clock that is moved by hand, so a write takes effect when the benchmark
 * settles the clock. Each benchmark builds its class or conversation before the timed loop and
 * runs with a small and a large number.
 */
#include "base/delimited.h"
#include "people/chat/chatcontainer.h"
#include "people/chat/chatmarkup.h"
#include "people/hands/raisehandnotification.h"
#include "people/list/attendeelistlayer.h"
#include "people/list/sessionlisthost.h"
#include "skins/typefaces.h"
#include "tests/session/testclass.h"

#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickView>
#include <benchmark/benchmark.h>

// What a large class and a long conversation cost the client, with their windows on the screen.

namespace {

// Paints a window as the classroom does, and as often as something in it has changed.
class Screen
{
public:
    // The root item is created in setSource(), so its window property has to be set before. The
    // first paint belongs to the construction and keeps the cost of loading out of the timed loop.
    Screen(IWindow& window, const QSize& size)
    {
        m_view.engine()->addImportPath(u"qrc:/"_s);
        m_view.setInitialProperties({{u"window"_s, QVariant::fromValue(window.object())}});
        m_view.setResizeMode(QQuickView::SizeRootObjectToView);
        m_view.resize(size);
        m_view.setSource(window.view());
        m_view.show();
        paint();
    }
    // The events come first, so that changes still waiting in the queue reach the items.
    // grabWindow() then renders at once, without waiting for the window's next frame.
    void paint()
    {
        QCoreApplication::processEvents();
        m_view.grabWindow();
    }
    QQuickItem* list() const // the one that scrolls
    {
        // The search goes through all descendants. It compares the class by name, because
        // QQuickListView is not in Qt's public headers. Without a list the result is null.
        const auto items = m_view.rootObject()->findChildren<QQuickItem*>();
        const auto found = std::find_if(items.begin(), items.end(),
                                        [](QQuickItem* item) { return item->inherits("QQuickListView"); });
        return found == items.end() ? nullptr : *found;
    }

private:
    QQuickView m_view;
};

// A connected class with count participants, numbered from 100 to 99 + count, and the list that
// shows them.
struct BigClass : TestClass
{
    explicit BigClass(int count)
    {
        info.setTxtLogs(true); // lines go out as calls, else they would pile up
        info.IsSessionOn = true;
        connect();
        std::vector<Record> people;
        for (int i = 0; i < count; ++i)
            people.push_back(person(100 + i, u"Participant %1"_s.arg(i)));
        join(people);
        // Reads the people from the controls, so they have to join first.
        list.loadAttendeeList(controls.clientDetails);
    }

    people::AttendeeListLayer list{
        std::make_unique<people::SessionListHost>(info, controls),
        {.scheduler = time, .textOf = [](const QString& key) { return key; }, .desktopApp = {}}};
};

// Raises and lowers the hand of the second participant, 101. The value flips each time, so every
// iteration brings a real change, and its cost includes the painting.
void onePersonChanges(benchmark::State& state)
{
    BigClass test(int(state.range(0)));
    Screen screen(test.list, {340, 480});
    bool isUp = false;
    for (auto _ : state) {
        isUp = !isUp;
        test.controls.updateParticipantControls(101, u"raiseHand"_s, {}, {}, isUp ? "1" : "0");
        screen.paint();
    }
}

// The same change for the last participant, without painting: of 500 people that is 99 + 500 =
// 599.
void onePersonChangesOutOfSight(benchmark::State& state)
{
    BigClass test(int(state.range(0)));
    Screen screen(test.list, {340, 480});
    const int last = 99 + int(state.range(0));
    bool isUp = false;
    for (auto _ : state) {
        isUp = !isUp;
        test.controls.updateParticipantControls(last, u"raiseHand"_s, {}, {}, isUp ? "1" : "0");
    }
}

// A class whose shared objects lie in memory.
struct Link final : people::ClassLink
{
    Link(rtmp::MemoryObjects& objects, std::shared_ptr<RecordList> others)
        : m_objects(objects), m_others(std::move(others))
    {}
    bool call(const QString&, const ValueList&) override { return true; }
    // Opens the object in the common store, so what a benchmark writes there reaches the window
    // under test.
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return m_objects.open(name);
    }
    int userId() const override { return 7; }
    QString userName() const override { return u"Ann"_s; }
    bool isPresenter() const override { return true; }
    std::shared_ptr<RecordList> participants() const override { return m_others; }

private:
    rtmp::MemoryObjects& m_objects;
    std::shared_ptr<RecordList> m_others;
};

// One attendee writes so many, for people who don't exist.
void readHands(benchmark::State& state)
{
    // Nothing here waits for real time; settle() lets the pending work run inside the measurement.
    ManualScheduler time;
    rtmp::MemoryObjects objects(time);
    people::RaiseHandNotification hands(time,
                                        std::make_unique<Link>(objects, std::make_shared<RecordList>()));
    hands.classBegan();
    time.settle();
    // Made before the loop, so that building the texts isn't measured. The participants' list is
    // empty, so none of these numbers belongs to anybody.
    std::vector<rtmp::MemoryObjects::Write> writes;
    for (int i = 0; i < state.range(0); ++i) {
        const QString id = QString::number(100 + i);
        writes.push_back({u"rh_"_s + id, delimited::frame({id, u"Nobody"_s, u"1"_s, u"on"_s})});
    }
    for (auto _ : state) {
        objects.set(u"raiseHand_fso"_s, writes);
        time.settle();
    }
}

struct LongTalk
{
    explicit LongTalk(int count)
    {
        // The messages are in the store before the chat joins, so it finds them as an existing
        // conversation. Afterwards showOlder() is repeated until nothing older is left, and the
        // whole talk is loaded.
        for (int i = 0; i < count; ++i)
            objects.set(u"rec_chatall"_s, u"m%1"_s.arg(i), words(i));
        chat.joined();
        time.settle();
        while (chat.conversation()->hasOlder())
            chat.showOlder();
    }
    // Three senders take turns, 8 to 10, none of them the user, who is 7. The length varies from
    // 10 to 99 letters before the last word: message 95 comes from 10 and has 15.
    static QString words(int number)
    {
        return people::ChatRecord{.senderId = QString::number(8 + number % 3),
                                  .senderName = u"Somebody"_s,
                                  .markup = people::markupOf(QString(10 + number % 90, u'x') + u" word"_s)}
            .text();
    }

    // The order matters: the objects need the clock, and the chat needs both.
    ManualScheduler time;
    rtmp::MemoryObjects objects{time};
    people::ChatContainer chat{std::make_unique<Link>(objects, std::make_shared<RecordList>()), time,
                               [](const QString& key) { return key; }};
};

void takeMessage(benchmark::State& state)
{
    LongTalk test(int(state.range(0)));
    Screen screen(test.chat, {244, 600});
    // Goes on after the last existing message, so that each key is new. The conversation therefore
    // grows by one message with each iteration.
    int number = int(state.range(0));
    for (auto _ : state) {
        test.objects.set(u"rec_chatall"_s, u"m%1"_s.arg(number), LongTalk::words(number));
        ++number;
        test.time.settle();
        screen.paint();
    }
}

void scroll(benchmark::State& state)
{
    LongTalk test(int(state.range(0)));
    Screen screen(test.chat, {244, 600});
    QQuickItem* const list = screen.list();
    // Where the list stands after its first painting; the scrolling starts and restarts here.
    const double newest = list->property("contentY").toDouble();
    double y = newest;
    for (auto _ : state) { // as fast as a finger flicks
        // Goes up by 60 until it is 1560 above the start, which takes 26 steps, then jumps back.
        // Only this stretch is scrolled, however long the talk is.
        y = y < newest - 1500 ? newest : y - 60;
        list->setProperty("contentY", y);
        screen.paint();
    }
}

// Each pair shows how the cost grows: if only the visible part cost anything, both numbers would
// give about the same time.
BENCHMARK(onePersonChanges)->Arg(10)->Arg(500)->Unit(benchmark::kMicrosecond);
BENCHMARK(onePersonChangesOutOfSight)->Arg(10)->Arg(500)->Unit(benchmark::kMicrosecond);
BENCHMARK(readHands)->Arg(3000)->Arg(30000)->Unit(benchmark::kMillisecond);
BENCHMARK(takeMessage)->Arg(30)->Arg(5000)->Unit(benchmark::kMicrosecond);
BENCHMARK(scroll)->Arg(60)->Arg(5000)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication app(argc, argv);
    // Comes after the application, since Qt's font database needs one.
    Typefaces::load();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

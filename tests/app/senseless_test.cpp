// What is said in a sound class is said again in orders that make no sense, its parts exchanged, while people
// come and go on lines that change. The class goes on.

#include "people/chat/chatcontainer.h"
#include "tests/app/complaints.h"
#include "tests/app/wholelesson.h"

#include <random>

using namespace Qt::StringLiterals;

namespace {

class SenselessClass : public testing::TestWithParam<unsigned>, protected WholeLesson
{
protected:
    SenselessClass()
    {
        matesLine.onAccept = [this](auto transport) { room.accept(std::move(transport)); };
        for (practice::Classmate* mate : {&mia, &ben})
            mate->offers = practice::Classmate::Offers::Accept;
    }

    void act()
    {
        const int what = upTo(20);
        if (what < 12)
            sayAgain();
        else if (what < 15)
            callAgain();
        else if (what < 17)
            comeOrGo(upTo(2) ? mia : ben);
        else
            somethingHappens();
        tablet.wait(Scheduler::Duration(upTo(10) ? upTo(80) : upTo(3000)));
    }

    std::mt19937 chance{GetParam()};
    rtmp::MemoryWire matesLine{tablet.time, 20ms};
    practice::Classmate mia{tablet.time, {room.http(), matesLine.connector()}};
    practice::Classmate ben{tablet.time, {room.http(), matesLine.connector()}};

private:
    int upTo(int limit) { return int(chance() % unsigned(limit)); }
    template <class List>
    const auto& oneOf(const List& list)
    {
        return list[typename List::size_type(upTo(int(list.size())))];
    }

    // Of an object that much is said of as often as of the others.
    const Entry& anEntry()
    {
        const QString object = oneOf(entries).object;
        const QString wanted = upTo(2) ? object
                                       : oneOf(QStringList{u"tabCreation_Fso"_s, u"rec_MediaList"_s,
                                                           u"rec_AdobeSS"_s, u"rec_receivingFSO"_s});
        return anEntryOf(wanted);
    }
    const Entry& anEntryOf(const QString& object)
    {
        for (;;) {
            const Entry& entry = oneOf(entries);
            if (entry.object == object)
                return entry;
        }
    }
    void sayAgain()
    {
        const Entry &entry = anEntry(), &other = anEntryOf(entry.object);
        QStringList fields = entry.value.toText().split(u'²');
        const QStringList others = other.value.toText().split(u'²');
        for (int exchanges = upTo(3); exchanges > 0 && entry.value.holds<QString>(); --exchanges) {
            const int field = upTo(int(std::min(fields.size(), others.size())));
            fields[field] = others[field];
        }
        const Value value = entry.value.holds<QString>() ? Value(fields.join(u'²')) : entry.value;
        const QString& slot = upTo(4) ? entry.slot : other.slot;
        change(entry.object, slot, value);
        if (entry.object == "tabCreation_Fso"_L1 && slot != "tabselected"_L1) // which is read for it
            change(entry.object, u"tabselected"_s,
                   delimited::frame(
                       {slot.mid(8), slot.mid(8),
                        oneOf(QStringList{u"a"_s, u"s"_s, u"s"_s, u"d"_s, u"r"_s, u"c"_s, u"cd"_s})}));
    }
    void callAgain()
    {
        const auto& [method, arguments] = oneOf(calls);
        room.callClient(own, method, arguments);
    }
    void comeOrGo(practice::Classmate& mate)
    {
        if (mate.isIn())
            mate.leave();
        else
            mate.join(room.attendeeLink(), &mate == &mia ? u"Mia"_s : u"Ben"_s);
    }
    void somethingHappens()
    {
        ControlBar& bar = *tablet.program.liveClass()->bar();
        const QString somebody = oneOf(QStringList{u"Mia"_s, u"Ben"_s, u"Mallory"_s, own});
        const QString control = oneOf(QStringList{u"audio"_s, u"video"_s, u"writing"_s});
        const std::function<void()> events[] = {
            [&] { bar.tapVideo(); },
            [&] { bar.tapAudio(); },
            [&] {
                line.narrow(oneOf(std::vector{0., 3'000., 20'000., 100'000.}));
            },
            [&] {
                matesLine.narrow(oneOf(std::vector{0., 3'000., 20'000., 100'000.}));
            },
            [&] { room.grant(somebody, control); },
            [&] { room.dropConnections(somebody); },
            [&] {
                room.setGroup(somebody, oneOf(QStringList{u"1"_s, u"-1"_s}), u"Group"_s);
            },
            [&] { room.classroom().tabs().select(upTo(5)); },
        };
        oneOf(std::vector(std::begin(events), std::end(events)))();
    }
};

} // namespace

TEST_P(SenselessClass, goesOn)
{
    const Complaints complaints;
    enter(GetParam() % 2);
    holdLesson();
    for (int step = 0; step < 300; ++step) {
        act();
        ASSERT_TRUE(tablet.program.liveClass()) << "after step " << step;
    }
    for (auto* each : {&line, &matesLine})
        each->narrow(0);
    room.setGroup(own, u"-1"_s, {});
    tablet.wait(60s);
    ASSERT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
    practice::Classmate cem{tablet.time, {room.http(), room.connector()}};
    cem.join(room.attendeeLink(), u"Cem"_s);
    tablet.wait(1s);
    cem.say(u"Is anybody there?"_s);
    tablet.wait(1s);
    auto* const chat = qobject_cast<people::ChatContainer*>(
        tablet.program.liveClass()->container()->panels.chatContainer->object());
    EXPECT_EQ(chat->conversation()->messages().back().chatMessage().toStdString(), "Is anybody there?");
    EXPECT_EQ(complaints.all().join('\n').toStdString(), "");
}
INSTANTIATE_TEST_SUITE_P(Seeds, SenselessClass, testing::Range(1u, 7u));

// A pupil whose client writes, calls and sends what it likes, on a server that lets everything pass. Nobody
// else may suffer from it.

#include "people/chat/chatcontainer.h"
#include "practice/classmate/pen.h"
#include "tests/app/tablet.h"

#include <ctime>
#include <malloc.h>
#include <random>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

// Breaks what a sound client has written: a field here and there, at whatever depth.
class Garbler
{
public:
    explicit Garbler(unsigned seed) : m_chance(seed) {}
    int upTo(int limit) { return int(m_chance() % unsigned(limit)); }
    template <class List>
    const auto& oneOf(const List& list)
    {
        return list[typename List::size_type(upTo(int(list.size())))];
    }

    Value garble(const Value& sound)
    {
        static const ValueList kinds{
            {}, nullptr, std::nan(""), Record{{u"user"_s, ValueList{1}}}, QByteArray(1000, 'x')};
        if (upTo(8) == 0)
            return oneOf(kinds);
        if (sound.holds<ValueList>() && !sound.toList().empty()) {
            ValueList list = sound.toList();
            Value& one = list[size_t(upTo(int(list.size())))];
            one = garble(one);
            return list;
        }
        if (sound.holds<Record>() && !sound.toRecord().isEmpty()) {
            const Record record = sound.toRecord();
            Record copy = record.copy();
            const qsizetype field = upTo(int(record.size()));
            copy.set(record.keyAt(field), garble(record.valueAt(field)));
            return copy;
        }
        QString text = sound.toText();
        for (int changes = 1 + upTo(3); changes > 0; --changes)
            text = garble(text, u'²');
        return text;
    }
    QByteArray bytes(int most)
    {
        QByteArray all(upTo(most), '\0');
        std::generate(all.begin(), all.end(), [this] { return char(upTo(256)); });
        return all;
    }

private:
    QString garble(const QString& sound, QChar mark)
    {
        static const QList<QChar> marks{u',', u':', u';', u'~', u'|', u'_', u' '};
        static const QStringList junk{{},
                                      u"NaN"_s,
                                      u"-Infinity"_s,
                                      u"0"_s,
                                      u"-1"_s,
                                      u"0.000001"_s,
                                      u"100000"_s,
                                      u"-2147483648"_s,
                                      u"4294967296"_s,
                                      u"1e300"_s,
                                      u"true"_s,
                                      u"100:200"_s,
                                      u"<p><b>x</p>"_s,
                                      u"file:///etc/passwd"_s,
                                      QString(20, u'²'),
                                      QString(100'000, u'W'),
                                      u"1;2,"_s.repeated(20'000),
                                      u"\n\u202e"_s + QChar(0) + QChar(0xD800)};
        QStringList fields = sound.split(mark);
        QString& field = fields[upTo(int(fields.size()))];
        const QChar inner = oneOf(marks);
        const int how = upTo(6);
        if (how == 0)
            fields.removeAt(upTo(int(fields.size())));
        else if (how == 1)
            field = QString(oneOf(fields));
        else
            field = how < 4 && field.contains(inner) ? garble(field, inner) : oneOf(junk);
        return fields.join(mark);
    }

    std::mt19937 m_chance;
};

// A progressive photograph is unpacked as a whole, however little is in it.
QByteArray hugePicture()
{
    return QByteArray::fromHex("ffd8ffdb004300") + QByteArray(64, '\1') +
           QByteArray::fromHex("ffc2000b087530753001011100"
                               "ffc40014000100000000000000000000000000000000"
                               "ffda0008010100000000"
                               "00000000ffd9");
}

class HostilePupil : public testing::TestWithParam<bool> // whether the presenter suffers, or another pupil
{
protected:
    struct Entry
    {
        QString object, slot;
        Value value;
    };

    HostilePupil()
    {
        mallory.onCall = [this](const QString& method, const ValueList& arguments) {
            // Who somebody is, and when the class ends, is the server's own word.
            static const QStringList own{u"LoadClientInfoFromServer"_s, u"OnlineMessage"_s,
                                         u"UpdateAllTimers"_s, u"SessionEnd"_s};
            if (!own.contains(method))
                m_calls.emplace_back(method, arguments);
        };
        tablet.tap(Tablet::text("DVEnterClsLnk"));
        tablet.wait(600ms);
    }
    void enter()
    {
        if (GetParam()) {
            tablet.enterClass();
        } else {
            petra.join(room.presenterLink(), {});
            tablet.type(room.attendeeLink());
            tablet.press(Qt::Key_Return);
            tablet.wait(3s);
            tablet.type("Ann");
            tablet.press(Qt::Key_Return);
            tablet.wait(6s);
        }
        ASSERT_TRUE(tablet.program.liveClass());
        mallory.join(room.attendeeLink(), u"Mallory"_s);
        tablet.wait(1s);
        for (const auto& control : {u"video"_s, u"writing"_s}) {
            room.grant(u"Mallory"_s, control);
            tablet.wait(1s);
        }
    }
    // One of everything that a class shares, as it should be.
    void beSoundAtFirst()
    {
        const QString id = QString::number(mallory.id());
        room.layOutSamples();
        mallory.say(u"Hello :)"_s);
        mallory.arrangeVideos(u"max"_s, id);
        mallory.arrangeVideos(u"res"_s, id);
        mallory.shareScreen();
        tablet.wait(1s);
        room.publishPoll(u"Mallory"_s, {.id = 2});
        room.shareResults(true);
        if (GetParam())
            tablet.program.liveClass()->container()->panels.mediaLayer->addFileFromContentLibrary(
                {"Tides", "flv", "http://os.storage.example/Tides.flv"});
        practice::Pen pen(mallory);
        pen.tab = 1;
        pen.begin(u"freehand"_s, {100, 100});
        pen.extend({200, 200});
        pen.pointTo({300, 300});
        tablet.wait(3s);
        m_entries = {
            {u"raiseHand_fso"_s, u"rh_"_s + id, u'²' + id + u"²Mallory²1²on²"_s},
            {u"tab_2"_s, u"s_slideChange"_s,
             u"²102²content_2²1²slideChange²slideChange²0:0²0:0²1:0:0:0:0:²0²1²0²0²noGroup²Empty²false²add²51²"_s},
            {u"tab_2"_s, u"s_102_7_0"_s,
             u"²102²content_2²1²ellipse²102_7_0²60:60²170:150²0.1~&~0.1~&~0.5~&~0.4²0²2²0²0²noGroup²Empty²false²add²52²"_s},
            {u"tabScroll_Fso"_s, u"scrl3"_s, u"²102²content_3²²3²scrl²0.5²0.5²1²"_s}};
        for (const auto& name : {"tabCreation_Fso", "tab_1", "rec_chatall", "rec_poll", "rec_receivingFSO",
                                 "videoSizeFSO", "rec_AdobeSS", "rec_MediaList", "vcStatus", "fsoUpBwInfo"}) {
            const auto object = mallory.main().sharedObject(QString::fromLatin1(name));
            tablet.wait(100ms);
            for (const QString& slot : object->slotNames())
                m_entries.push_back({object->name(), slot, object->value(slot)});
        }
        stream = mallory.streaming().stream();
        for (const auto& [method, arguments] : m_calls) {
            if (method == "TransferUserControlUFS"_L1 && arguments.at(1).toText() == "video"_L1)
                stream->publish(arguments.at(3).toText() + "_S1"_L1);
        }
    }
    void act()
    {
        const Entry& entry = chance.oneOf(m_entries);
        const QString slot = chance.upTo(3) ? entry.slot : entry.slot + QString::number(chance.upTo(10));
        room.classroom().objects().change(entry.object, {{slot, chance.garble(entry.value)}});
        const auto& [method, arguments] = chance.oneOf(m_calls);
        room.callClient(m_own, method, chance.garble(arguments).toList());
        using Media = rtmp::MediaMessage;
        stream->send({chance.oneOf(std::vector{Media::Audio, Media::Video, Media::Data}),
                      quint32(chance.upTo(INT_MAX)),
                      char(chance.upTo(256)) + chance.bytes(chance.upTo(20) ? 100 : 100'000)});
        if (chance.upTo(15) == 0)
            room.classroom().tabs().select(chance.upTo(4));
    }
    // Each field in turn of one entry of each object.
    void exaggerate(int field)
    {
        QSet<QString> done;
        for (const Entry& entry : m_entries) {
            QStringList fields = entry.value.toText().split(u'²');
            if (field >= fields.size() || done.contains(entry.object))
                continue;
            done.insert(entry.object);
            fields[field] = QString(100'000, u'W');
            room.classroom().objects().change(entry.object, {{entry.slot, fields.join(u'²')}});
        }
    }
    // What a second of the class costs here, in seconds of the processor.
    double costOfASecond(const std::function<void()>& acts)
    {
        const auto begin = std::clock();
        acts();
        tablet.wait(1s);
        tablet.window->grabWindow();
        return double(std::clock() - begin) / CLOCKS_PER_SEC;
    }

    // The longest time for which the client hears neither its user nor the class, in milliseconds of the
    // processor: other programs on the machine don't count.
    double longestStop(Scheduler::Duration duration)
    {
        const auto now = [] {
            timespec time{};
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
            return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1'000'000;
        };
        double longest = 0;
        for (auto left = duration; left > 0ms; left -= 20ms) {
            const double begin = now();
            tablet.wait(20ms);
            tablet.window->grabWindow();
            longest = std::max(longest, now() - begin);
        }
        return longest;
    }

    Garbler chance{GetParam() ? 5u : 6u};
    Tablet tablet;
    practice::PracticeRoom& room = tablet.room;
    practice::Classmate petra{tablet.time, {room.http(), room.connector()}};
    practice::Classmate mallory{tablet.time, {room.http(), room.connector()}};
    std::unique_ptr<rtmp::Stream> stream;
    QString m_own;

private:
    std::vector<Entry> m_entries;
    std::vector<std::pair<QString, ValueList>> m_calls;
};

} // namespace

TEST_P(HostilePupil, hurtsNobodyElse)
{
    enter();
    const GlobalInfo& info = GlobalInfo::getInstance();
    m_own = QString::number(info.UserID);
    beSoundAtFirst();
    const double usual = costOfASecond([] {});
    const size_t memory = mallinfo2().uordblks;
    for (int field = 0; field < 22; ++field)
        EXPECT_LT(costOfASecond([=, this] { exaggerate(field); }), 15 * usual) << "with field " << field;
    for (int second = 0; second < 60; ++second) {
        const double cost = costOfASecond([this] {
            for (int acts = 0; acts < 10; ++acts)
                act();
        });
        EXPECT_LT(cost, 15 * usual) << "in second " << second;
        ASSERT_TRUE(tablet.program.liveClass()) << "in second " << second;
    }
    EXPECT_LT(mallinfo2().uordblks, memory + 100'000'000);

    EXPECT_EQ(tablet.program.liveClass()->state(), VirtualClassView::Running);
    EXPECT_EQ(QString::number(info.UserID), m_own);
    EXPECT_EQ(info.UserType(), GetParam() ? "p" : "a");
    auto* const chat = qobject_cast<people::ChatContainer*>(
        tablet.program.liveClass()->container()->panels.chatContainer->object());
    mallory.say(u"Sorry"_s);
    tablet.wait(1s);
    EXPECT_EQ(chat->conversation()->messages().back().chatMessage, "Sorry");
}
// Sound records and files that mean harm by their size alone.
TEST_P(HostilePupil, stopsNobodyWithWhatIsTooMuch)
{
    enter();
    practice::Pen pen(mallory);
    const auto open = [this](const QString& title, const QByteArray& body) {
        room.breakNext(u"/library/"_s, 200, body);
        room.classroom().tabs().select(room.openFile(title));
    };
    const std::pair<const char*, std::function<void()>> attacks[] = {
        {"a picture of 900 million points in 120 bytes",
         [&] {
             room.breakNext(u"/hostile"_s, 200, hugePicture());
             pen.drawSamples({u"http://127.0.0.1/hostile.jpg"_s});
         }},
        {"a highlighter far beyond the board",
         [&] {
             pen.width = 20;
             pen.begin(u"hl"_s, {-20'000, -20'000});
             for (int i = 0; i < 40; ++i)
                 pen.extend(i % 2 ? QPointF(-20'000, -20'000) : QPointF(20'000, 20'000));
             pen.finish();
         }},
        {"a text in 10,000 typefaces",
         [&] {
             QString words;
             for (int i = 0; i < 10'000; ++i)
                 words += u"<FONT FACE=\"f%1\">x</FONT>"_s.arg(i);
             pen.write(u"<P>"_s + words + u"</P>"_s, {50, 50}, {700, 600});
         }},
        {"four million slides",
         [&] {
             open(u"The water cycle"_s,
                  "<p><slides>" + QByteArray("<slide/>").repeated(4'000'000) + "</slides></p>");
         }},
        {"four million pages",
         [&] {
             open(u"Mental arithmetic"_s,
                  "<p><slides>" + QByteArray("<slide/>").repeated(4'000'000) + "</slides></p>");
         }},
    };
    const auto memory = [] {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss / 1000; // MB at most, so far
    };
    const double usual = longestStop(2s);
    for (const auto& [what, attack] : attacks) {
        const long before = memory();
        attack();
        EXPECT_LT(longestStop(4s), std::max(200.0, 15 * usual)) << "milliseconds, by " << what;
        EXPECT_LT(memory(), before + 300) << "megabytes, by " << what;
    }
}
INSTANTIATE_TEST_SUITE_P(Tablet, HostilePupil, testing::Bool());

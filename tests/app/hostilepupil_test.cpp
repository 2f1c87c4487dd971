// A pupil whose client writes, calls and sends what it likes, on a server that lets everything pass. Nobody
// else may suffer from it.

#include "people/chat/chatcontainer.h"
#include "tests/app/wholelesson.h"
#include "tests/support/scripts.h"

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

class HostilePupil : public testing::TestWithParam<bool>, // whether the presenter suffers, or another pupil
                     protected WholeLesson
{
protected:
    HostilePupil() { line.setPieces(rtmp::MemoryWire::Pieces::Merged); } // as the system hands over much
    void enter() { WholeLesson::enter(GetParam()); }
    void act()
    {
        const Entry& entry = chance.oneOf(entries);
        const QString slot = chance.upTo(3) ? entry.slot : entry.slot + QString::number(chance.upTo(10));
        room.classroom().objects().change(entry.object, {{slot, chance.garble(entry.value)}});
        const auto& [method, arguments] = chance.oneOf(calls);
        room.callClient(own, method, chance.garble(arguments).toList());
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
        for (const Entry& entry : entries) {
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
    // A machine that is slow or busy today gets more: elsewhere an ordinary return into the class takes 5 ms.
    double atThisPace(double milliseconds)
    {
        room.dropConnections(own);
        return milliseconds * std::max(1.0, longestStop(4s) / 5);
    }

    Garbler chance{GetParam() ? 5u : 6u};
};

} // namespace

TEST_P(HostilePupil, hurtsNobodyElse)
{
    enter();
    const GlobalInfo& info = GlobalInfo::getInstance();
    holdLesson();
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
    EXPECT_EQ(QString::number(info.UserID), own);
    EXPECT_EQ(info.UserType(), GetParam() ? "p" : "a");
    auto* const chat = qobject_cast<people::ChatContainer*>(
        tablet.program.liveClass()->container()->panels.chatContainer->object());
    mallory.say(u"Sorry"_s);
    tablet.wait(1s);
    EXPECT_EQ(chat->conversation()->messages().back().chatMessage(), "Sorry");
}
// Sound records and files that mean harm by their size alone.
TEST_P(HostilePupil, stopsNobodyWithWhatIsTooMuch)
{
    enter();
    practice::Pen pen(mallory);
    const auto share = [this](int time, const QString& status) {
        const QString id = QString::number(mallory.id()), stamp = QString::number(time);
        change(u"rec_AdobeSS"_s, id + u'_' + stamp,
               delimited::frame({id,
                                 u"x"_s,
                                 {},
                                 {},
                                 stamp,
                                 status,
                                 stamp,
                                 {},
                                 {},
                                 {},
                                 {},
                                 u"j"_s,
                                 u"800"_s,
                                 u"600"_s,
                                 u"a1_javaSS_"_s + stamp}));
    };
    const auto showFilm = [this](int number, const QString& action) {
        const QString name = QString::number(number);
        const mediaplayer::MediaInfo film{.url = u"rtmp://127.0.0.1/cfx/st/flv:"_s + name,
                                          .type = u"wp"_s,
                                          .action = action,
                                          .medAct = u"play"_s};
        change(u"rec_MediaList"_s, u"ml_"_s + action + name,
               mediaplayer::MediaEntry{mallory.id(), film, u"action"_s, double(number)}.text());
    };
    const auto open = [this](const QString& title, const QByteArray& body) {
        room.breakNext(u"/library/"_s, 200, body);
        room.classroom().tabs().select(room.openFile(title));
    };
    const struct
    {
        const char* what;
        std::function<void()> attack;
        int patience = 1; // whoever comes later reads at once all that was done before
    } attacks[] = {
        {"a dozen messages, each in a dozen other scripts",
         [&] {
             const std::u32string letters = letterOfEachScript().toStdU32String();
             for (size_t from = 0; from < letters.size(); from += 12)
                 mallory.say(QString::fromStdU32String(letters.substr(from, 12)));
         }},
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
        {"20,000 layouts",
         [&] {
             for (int i = 0; i < 20'000; ++i) {
                 const QString id = i % 2 ? own : QString::number(mallory.id());
                 const QString slot = QString::number(1000 + i), action = i % 3 ? u"click"_s : u"max"_s;
                 change(u"rec_receivingFSO"_s, slot, delimited::frame({u"1"_s, id, action}));
                 change(u"videoSizeFSO"_s, slot, delimited::frame({u"1"_s, u"add"_s, id, u"-1"_s}));
             }
             change(u"rec_receivingFSO"_s, u"30000"_s, delimited::frame({u"1"_s, own, u"res"_s}));
         }},
        {"5,000 shared screens",
         [&] {
             for (int i = 0; i < 5'000; ++i)
                 share(1000 + i, i % 2 ? u"On"_s : u"Off"_s);
         }},
        {"3,000 films",
         [&] {
             for (int i = 0; i < 3'000; ++i) {
                 for (const auto& action : {u"add"_s, u"launch"_s})
                     showFilm(i, action);
             }
         }},
        {"the same for whoever comes later", [&] { room.dropConnections(own); }, 2},
        {"20,000 hands",
         [&] {
             const QString id = QString::number(mallory.id());
             for (int i = 0; i < 20'000; ++i)
                 change(u"raiseHand_fso"_s, u"rh_"_s + id,
                        delimited::frame({id, u"Mallory"_s, QString::number(i % 2), u"on"_s}));
         }},
        {"2,000 words behind a shared screen",
         [&] {
             for (int i = 0; i < 2'000; ++i)
                 mallory.say(QString::number(i));
         }},
        {"1,000 tabs",
         [&] {
             for (int i = 0; i < 1'000; ++i)
                 room.addTab(QString::number(i), u"wb"_s, {});
         }},
        {"as many for whoever comes later", [&] { room.dropConnections(own); }, 2},
        {"every tab in turn",
         [&] {
             for (int i = 0; i < 10'000; ++i)
                 room.classroom().tabs().select(i % 1'000);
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
    // 200 ms of the client's; the practice classroom works in the same thread.
    const double limit = atThisPace(300);
    for (const auto& [what, attack, patience] : attacks) {
        const long before = memory();
        attack();
        EXPECT_LT(longestStop(4s), patience * limit) << "milliseconds, by " << what;
        EXPECT_LT(memory(), before + 300) << "megabytes, by " << what;
    }
}

TEST_P(HostilePupil, leavesNoMoreThanNewcomersCanRead)
{
    enter();
    const double limit = atThisPace(200);
    for (const auto& object : {u"rec_AdobeSS"_s, u"rec_MediaList"_s}) {
        std::vector<practice::SharedObjects::Change> changes;
        for (int i = 0; i < 110'000; ++i) // there is room for no more
            changes.push_back({QString::number(i), u"x"_s, true});
        room.classroom().objects().change(object, changes);
        room.dropConnections(own);
        EXPECT_LT(longestStop(6s), limit) << object.toStdString();
        room.classroom().objects().clear(object, {});
        tablet.wait(1s); // else the next object pays for it
    }
}
INSTANTIATE_TEST_SUITE_P(Tablet, HostilePupil, testing::Bool());

/*
 * Runs the practice classroom as a program of its own. It reads the ports, opens the sockets,
 * fills the school with classes and prints links and accounts for whoever wants to join. Then the
 * event loop serves until it ends. The sockets come before the addresses, because a port given as
 * 0 is known only once it is taken, and the links are printed after both.
 */
#include "base/eventloopscheduler.h"
#include "practice/program/sockets.h"

#include <QCommandLineParser>
#include <QGuiApplication>
#include <QTextStream>

using namespace Qt::StringLiterals;

namespace {

// Holds a reference to a lesson of the room, so it must not outlive the room.
struct Offer
{
    const char* state;
    const practice::Lesson& lesson;
};

// One class of every kind, and enough others to fill some pages of the class list.
std::vector<Offer> addLessons(practice::PracticeRoom& room, const QDateTime& now)
{
    auto& school = room.school();
    // Accounts are held by pointer, so this reference stays good when another one is added below.
    const auto& petra = *school.accounts().front();
    const auto& paul = school.addAccount(u"Paul"_s, u"Wood"_s);
    namespace past = practice::pastlessons;
    auto& over = room.addPastClass(past::triangles());
    for (const auto& lesson :
         {past::quiz(), past::everything(), past::recordedByOthers(), past::olderSlides(), past::longDay()})
        room.addPastClass(lesson);
    std::vector<Offer> offers{
        {"on", room.lesson()},
        {"soon", school.addLesson({.title = u"Geometry"_s, .start = now.addSecs(120)}, &petra)},
        {"over", over},
        {"permanent", school.addLesson({.title = u"Open house"_s, .permanent = true}, &petra)}};
    const QStringList subjects{u"Biology"_s, u"Chemistry"_s, u"French"_s,
                               u"History"_s, u"Music"_s,     u"Physics"_s};
    // Each day gives one class ahead and one in the past, 52 in all. The two teachers swap with
    // odd and even days, so that both have classes on either side of today. Day 8 is 8 % 6 = 2,
    // "French 8".
    for (int day = 1; day <= 26; ++day) {
        const QString title = subjects[day % subjects.size()] + u" %1"_s.arg(day);
        school.addLesson({.title = title, .start = now.addDays(day)}, day % 2 ? &petra : &paul);
        school.addLesson({.title = title, .start = now.addDays(-day)}, day % 2 ? &paul : &petra);
    }
    return offers;
}

// toUShort() fails for an empty text, a sign of minus or a number above 65535, and so "70000"
// gives nothing instead of a wrapped number.
std::optional<quint16> readPort(const QString& text)
{
    bool isPort = false;
    const quint16 port = text.toUShort(&isPort);
    return isPort ? std::optional(port) : std::nullopt;
}

} // namespace

int main(int argc, char** argv)
{
    // Must come before the application is made, since Qt chooses its platform plugin there.
    qputenv("QT_QPA_PLATFORM", "offscreen"); // paints slides and pages, and shows nothing
    QGuiApplication app(argc, argv);
    QCommandLineParser options;
    options.setApplicationDescription(u"The other side of a live class, on this machine only."_s);
    options.addHelpOption();
    options.addOptions(
        {{u"http"_s, u"Port of the web service; 0 takes a free one."_s, u"port"_s, u"0"_s},
         {u"rtmp"_s, u"Port of the media server; 0 takes a free one. More of them with commas."_s, u"port"_s,
          u"0"_s}});
    options.process(app);

    QTextStream out(stdout), errors(stderr);
    const auto http = readPort(options.value(u"http"_s));
    std::vector<std::optional<quint16>> rtmp;
    // split() gives at least one entry, even for an empty text, so rtmp.front() below exists.
    // "1935,80" gives two ports, and a comma at the end gives an empty one, which is refused.
    for (const QString& port : options.value(u"rtmp"_s).split(u','))
        rtmp.push_back(readPort(port));
    if (!http || std::count(rtmp.begin(), rtmp.end(), std::nullopt) > 0) {
        errors << "practice-classroom: a port is a number from 0 to 65535" << Qt::endl;
        return 1;
    }

    // Each of these three is built on those before it, and they are destroyed in reverse, the
    // sockets first.
    EventLoopScheduler scheduler;
    practice::PracticeRoom room(scheduler);
    practice::Sockets sockets(scheduler, room);
    // The first media port opens together with the web port, the others one by one. The first
    // failure ends the attempt, and problem() is printed for it.
    if (!sockets.listen(*http, *rtmp.front()) ||
        !std::all_of(rtmp.begin() + 1, rtmp.end(), [&](auto port) { return sockets.listenAlso(*port); })) {
        errors << "practice-classroom: " << sockets.problem() << Qt::endl;
        return 1;
    }
    const QString web = u"http://127.0.0.1:%1"_s.arg(sockets.httpPort());
    room.setAddresses({.web = web, .mediaPort = sockets.rtmpPort()});
    room.layOutSamples();
    const auto offers = addLessons(room, scheduler.wallClock());

    // Comes only after all ports are open, so a program that starts this one can wait for "ready"
    // and connect.
    out << "ready http=" << web << " rtmp=127.0.0.1:" << sockets.rtmpPort() << '\n';
    for (const auto& [state, lesson] : offers) {
        out << "class " << state << " presenter " << room.link(lesson, true) << '\n';
        out << "class " << state << " attendee " << room.link(lesson, false) << '\n';
    }
    for (const auto& lesson : room.school().lessons()) {
        if (lesson->plan().recording == practice::LessonPlan::Recorded)
            out << "recording " << room.recordingLink(*lesson) << ' ' << lesson->plan().title << '\n';
    }
    for (const auto& account : room.school().accounts())
        out << "account " << account->login << " password " << account->password << '\n';
    // exec() doesn't return while the classroom runs. Without the flush, the lines could stay in
    // the buffer and a reader at the other end of a pipe would wait for them.
    out.flush();
    return QGuiApplication::exec();
}

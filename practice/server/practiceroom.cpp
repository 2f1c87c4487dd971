/*
 * Joins a school, a media server, past classes and a web site into one classroom that clients can
 * enter, and offers verbs to steer it. Most of the work is passed on: verbs about a person look
 * them up with with() and call the current class, verbs about faults prepare the web site or the
 * media server for what comes next. The current class is the one m_lesson points at, so use()
 * decides whom later calls are about.
 */
#include "practice/server/practiceroom.h"

#include "practice/board/sampler.h"
#include "practice/server/controlpage.h"
#include "practice/server/films.h"
#include "practice/server/memoryhttp.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {
// The route of the control page and its exemption in ignores() both use this path and have to
// agree.
const QString controlPath = u"/control/"_s;
}

// Members are made in the order of the header, and later ones lean on earlier ones: the lesson
// needs the school, the past classes need the recorded streams of the media server. The parameter
// has been moved from by then, so the others get m_addresses.
PracticeRoom::PracticeRoom(Scheduler& scheduler, Addresses addresses)
    : m_addresses(std::move(addresses)), m_school(scheduler),
      m_lesson(&m_school.addLesson({.title = u"Algebra"_s, .start = scheduler.wallClock()},
                                   &m_school.addAccount(u"Petra"_s, u"Stone"_s))),
      m_media(scheduler, m_school), m_past(m_addresses, m_school.habits, m_media.recorded()),
      m_website(scheduler, m_school, m_past, m_addresses), m_wire(scheduler),
      m_http(std::make_unique<MemoryHttp>(scheduler, *this))
{
    m_website.add(controlPath, [this](const WebRequest& request) { return direct(*this, request); });
    addRecordings();
    // A client in memory takes the same way in as one that comes through accept() from a program.
    m_wire.onAccept = [this](std::unique_ptr<rtmp::Transport> transport) { accept(std::move(transport)); };
}

PracticeRoom::~PracticeRoom() = default;

void PracticeRoom::addRecordings()
{
    // Only makers are stored, so none of these 60 seconds is recorded before somebody asks for the
    // stream. The scene is copied into the lambda because that runs after the loop's variables are
    // gone.
    for (const auto& [name, scene] :
         {std::pair(u"film"_s, Scene::Camera), std::pair(u"ann_v_1"_s, Scene::Camera),
          std::pair(u"ben_v_1"_s, Scene::Camera), std::pair(u"ben_a_1"_s, Scene::Voice),
          std::pair(u"screen_1"_s, Scene::Screen)})
        recorded().add(name, [scene = scene] { return record(scene, 60s); });
    Films::layOut(recorded());
}

Lesson& PracticeRoom::addPastClass(const PastLesson& past)
{
    // Goes one day further back for each past class: with none so far this one starts a day before
    // the current class, with two it starts three days before. The count is taken before
    // m_past.add() enters the new one.
    const QDateTime start = m_lesson->plan().start.addDays(-1 - m_past.count());
    Lesson& lesson = m_school.addLesson(
        {.title = past.title, .start = start, .length = past.length, .recording = LessonPlan::Recorded},
        m_school.accounts().front().get());
    lesson.end();
    m_past.add(lesson.plan().code, past);
    return lesson;
}

void PracticeRoom::lose(const QString& name, bool isLost) { m_past.lose(name, isLost); }
void PracticeRoom::takeAway(Server server, bool isAway) { m_media.takeAway(server == Server::Main, isAway); }
void PracticeRoom::closeRecorded(bool isClosed) { m_media.closeRecorded(isClosed); }
void PracticeRoom::idleOut() { m_media.idleOut(); }

QString PracticeRoom::link(const Lesson& lesson, bool forPresenter) const
{
    return m_addresses.web +
           m_school.path(lesson, forPresenter ? School::Link::Presenter : School::Link::Attendee);
}

QString PracticeRoom::recordingLink(const Lesson& lesson) const
{
    return m_addresses.web + m_school.path(lesson, School::Link::Recording);
}

void PracticeRoom::refuseNext(const QString& code) { m_media.refuseNext(code); }
void PracticeRoom::refuseStreamingNext() { m_media.refuseStreamingNext(); }
void PracticeRoom::redirectNext(const QString& address) { m_media.redirectNext(address); }

void PracticeRoom::configure(const QString& setting, const QString& value)
{
    m_website.documents().configure(setting, value);
}

void PracticeRoom::failNext(const QString& method, const QString& code)
{
    // The reply is a failure as the web service words it, filed under the method's name.
    // breakNext() files a raw status and text under a path instead.
    m_website.prepare(method, RestService::failure(method, code));
}

void PracticeRoom::breakNext(const QString& path, int status, const QByteArray& body)
{
    m_website.prepare(path, {status, "text/plain", body});
}

// The list also holds people who are not online, so that is checked first. When several people
// share a name, the first in the list is found; an id can tell them apart.
User* PracticeRoom::findOnline(const QString& user)
{
    for (const auto& each : classroom().audience().users) {
        if (each->isOnline() && (each->record.text(u"userName") == user || sameId(user, each->id)))
            return each.get();
    }
    return nullptr;
}

// Runs the function before it returns, which is why callers may capture their parameters by
// reference. When nobody online fits, the function isn't run and the caller isn't told.
template <class Function>
void PracticeRoom::with(const QString& user, Function function)
{
    if (User* const found = findOnline(user))
        function(*found);
}

void PracticeRoom::setSilent(bool silent)
{
    // The flag covers web requests, through ignores(); the media server has to be told separately.
    m_isSilent = silent;
    m_media.setSilent(silent);
}

bool PracticeRoom::ignores(const WebRequest& request) const
{
    // Pages under the control path are still answered during the silence, so the room can be
    // steered meanwhile. What the library ignores gets no answer whether the room is silent or
    // not.
    return (m_isSilent && !request.path.startsWith(controlPath)) || Library::ignores(request.path);
}

void PracticeRoom::dropConnections(const QString& user)
{
    with(user, [this](User& each) { classroom().drop(each); });
}

void PracticeRoom::vanish(const QString& user)
{
    with(user, [this](User& each) { classroom().vanish(each); });
}

void PracticeRoom::endClass() { classroom().calls().end(); }

void PracticeRoom::layOutSamples()
{
    // The sampler needs the number of the tab its shapes go on, so the tab is made first.
    // Selecting comes last, after the files have added their tabs.
    const int shapes = classroom().tabs().add(u"Shapes"_s);
    classroom().objects().apply(
        sampler(classroom().board(), shapes, {m_addresses.web + "/library/picture.png"_L1}));
    openFile(u"Triangles"_s);
    openFile(u"Mental arithmetic"_s);
    classroom().tabs().select(0);
}

int PracticeRoom::openFile(const QString& title)
{
    const Library::File* const file = Library::findDocument(title);
    // The library names a type without its dot, and tabs want it with one: "pdf" becomes ".pdf".
    return file ? classroom().tabs().add(title, u'.' + file->type, m_website.library().address(*file),
                                         file->version)
                : -1;
}

int PracticeRoom::addTab(const QString& label, const QString& type, const QString& path)
{
    return classroom().tabs().add(label, type, path);
}

void PracticeRoom::completeTab(int tab, const QString& path) { classroom().tabs().complete(tab, path); }

void PracticeRoom::block(const QString& user, bool blocked)
{
    with(user, [&](User& each) { classroom().calls().block(each, blocked); });
}

void PracticeRoom::secondLogin(const QString& user)
{
    with(user, [this](User& each) { classroom().signInElsewhere(each); });
}

void PracticeRoom::grant(const QString& user, const QString& type)
{
    // An unknown type ends here without a word, before anybody is looked up.
    if (!isControl(type))
        return;
    with(user, [&](User& each) {
        // Writing is granted without any status, audio with audioStatus alone, and video with both
        // audioStatus and videoStatus.
        Record request{{u"controlType"_s, type}, {u"isTransferControl"_s, u"true"_s}};
        if (type != control::writing)
            request.set(u"audioStatus", "audioUnMuted");
        if (type == control::video)
            request.set(u"videoStatus", "videoStarted");
        classroom().controls().grant(each, type, request);
    });
}

void PracticeRoom::rename(const QString& user, const QString& name)
{
    with(user, [&](User& each) { classroom().calls().rename(each, name); });
}

void PracticeRoom::setGroup(const QString& user, const QString& id, const QString& name, bool leads)
{
    with(user, [&](User& each) { classroom().calls().setGroup(each, id, name, leads); });
}

void PracticeRoom::numberPrivateMessages(bool on) { classroom().chat().numbersPrivate = on; }

void PracticeRoom::announceRecording(const QString& user)
{
    with(user, [this](User& each) { classroom().calls().announceRecording(each); });
}

void PracticeRoom::publishPoll(const QString& user, const Polls::Poll& poll)
{
    with(user, [&](User& each) { classroom().polls().publish(each, poll); });
}

// The poll belongs to the class, so it can be closed without naming anybody, even when its
// publisher has left.
void PracticeRoom::closePoll() { classroom().polls().close(); }

void PracticeRoom::callClient(const QString& user, const QString& method, const ValueList& arguments)
{
    with(user, [&](const User& each) { classroom().audience().tell(each, method, arguments); });
}

void PracticeRoom::shareResults(bool shared) { classroom().polls().shareResults(shared); }

} // namespace practice

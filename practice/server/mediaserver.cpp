/*
 * Takes in connections, reads from the address of each connect request which pool and class are
 * wanted, and passes the peer on. A peer waits in m_arriving until its request comes; then a
 * classroom takes it, or it joins the viewers of recorded streams, or it is turned away. Switches
 * for trying out failures are looked at on the way, some of them spent by the first request that
 * meets them.
 */
#include "practice/server/mediaserver.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr size_t mostArriving = 500;
const QString mainPool = u"CPool1"_s;
const QString streamingPool = u"SPool1"_s; // clients make this name from the other
// Recorded streams, for whoever asks: films for the class, and what was recorded of one.
const QString mediaPool = u"cfx"_s, otherMediaPool = u"films"_s;
const QString recordingPool = u"recorded"_s;

} // namespace

void MediaServer::accept(std::unique_ptr<rtmp::Transport> transport)
{
    // Beyond the limit the transport is dropped on return, without an answer.
    if (m_arriving.size() >= mostArriving)
        return;
    const auto& peer = m_arriving.emplace_back(rtmp::makePeer(m_scheduler, std::move(transport)));
    peer->onClosed = [this, peer = peer.get()] { release(peer); };
    peer->onConnect = [this, peer = peer.get()](const auto& request) { enter(peer, request); };
}

// The peer must still be in m_arriving, as the search result is used unchecked. Whoever calls this
// owns the peer from then on.
std::unique_ptr<rtmp::Peer> MediaServer::release(const rtmp::Peer* peer)
{
    const auto found =
        std::find_if(m_arriving.begin(), m_arriving.end(), [&](auto& each) { return each.get() == peer; });
    auto released = std::move(*found);
    m_arriving.erase(found);
    return released;
}

void MediaServer::enter(const rtmp::Peer* arrived, const rtmp::Peer::ConnectRequest& request)
{
    // Leaves the peer in m_arriving with its request unanswered. The request isn't kept, so ending
    // the silence doesn't let this client in.
    if (m_silent)
        return;
    auto peer = release(arrived);
    // The address reads "pool/code": "CPool1/abc" asks for the main pool and the class abc.
    const QString pool = request.address.app.section(u'/', 0, 0);
    const QString& films = m_school.habits[Habit::filmServerOfItsOwn] ? otherMediaPool : mediaPool;
    Lesson* const lesson = m_school.lesson(request.address.app.section(u'/', 1, 1));
    if (m_poolsAway.contains(pool)) {
        peer->close();
    } else if (pool == mainPool && m_refusal) {
        // The exchange spends the refusal, so the next client gets in again. A request for another
        // pool leaves it waiting.
        peer->refuse(Record{{u"type"_s, *std::exchange(m_refusal, std::nullopt)}}, u"Refused on request."_s);
    } else if (pool == streamingPool && std::exchange(m_refusesStreaming, false)) {
        peer->refuse(nullptr, u"Refused on request."_s);
    } else if (lesson && pool == mainPool) {
        classroom(*lesson).enterMain(std::move(peer), request);
    } else if (lesson && pool == streamingPool) {
        const QString elsewhere = std::exchange(m_redirect, {});
        // A client compares this with the address that it was given, letter by letter.
        classroom(*lesson).enterStreaming(std::move(peer),
                                          elsewhere.isEmpty() ? request.address.host : elsewhere);
    } else if ((pool == films || pool == recordingPool) && !m_isRecordedClosed) {
        showRecorded(std::move(peer));
    } else {
        peer->refuse(nullptr, u"There is no such class."_s);
    }
}

void MediaServer::showRecorded(std::unique_ptr<rtmp::Peer> peer)
{
    if (m_viewers.size() >= mostArriving)
        return;
    rtmp::Peer& viewer = *m_viewers.emplace_back(std::move(peer));
    viewer.onConnect = {};
    // Takes the place of the handler from accept(), which would look for the peer in m_arriving.
    // The films must forget the viewer first, since erasing it destroys it.
    viewer.onClosed = [this, &viewer] {
        m_films.forget(viewer);
        std::erase_if(m_viewers, [&](auto& each) { return each.get() == &viewer; });
    };
    viewer.onPlay = [this, &viewer](quint32 stream, const QString& name, double) {
        if (!m_silent)
            m_films.play(viewer, stream, name, 0);
    };
    viewer.onStreamCommand = [this, &viewer](quint32 stream, const QString& command,
                                             const ValueList& arguments) {
        m_films.command(viewer, stream, command, arguments);
    };
    viewer.onCloseStream = [this, &viewer](quint32 stream) { m_films.close(viewer, stream); };
    // Comes last, so that the handlers are in place before the client hears that it may go on.
    viewer.accept();
}

void MediaServer::hangUp()
{
    // The list is emptied before anybody is closed: onClosed erases from m_viewers, which would
    // otherwise change under this loop.
    for (const auto& viewer : std::exchange(m_viewers, {})) {
        m_films.forget(*viewer);
        viewer->close();
    }
}

void MediaServer::closeRecorded(bool isClosed)
{
    m_isRecordedClosed = isClosed;
    if (isClosed)
        hangUp();
}

void MediaServer::idleOut()
{
    for (const auto& viewer : m_viewers)
        viewer->sendStatus(0, u"status"_s, u"IdleTimeOut"_s, u"Nobody seems to be there."_s);
    hangUp();
}

void MediaServer::takeAway(bool isMain, bool isAway)
{
    const QString& pool = isMain ? mainPool : streamingPool;
    if (!isAway) {
        m_poolsAway.remove(pool);
        return;
    }
    // Noted before hanging up, so that a client that comes back at once is closed by enter().
    m_poolsAway.insert(pool);
    for (const auto& classroom : std::as_const(m_classrooms))
        classroom->hangUp(isMain);
}

Classroom& MediaServer::classroom(Lesson& lesson)
{
    auto& classroom = m_classrooms[lesson.plan().code];
    // A permanent class begins anew each time, with empty boards.
    lesson.endIfDue();
    // A class that isn't permanent keeps its classroom even when it is over, so latecomers meet
    // the same one.
    if (!classroom || (classroom->isOver() && lesson.plan().permanent))
        classroom = std::make_shared<Classroom>(m_scheduler, m_school, lesson, m_recorded);
    return *classroom;
}

void MediaServer::setSilent(bool silent)
{
    m_silent = silent;
    for (const auto& classroom : std::as_const(m_classrooms))
        classroom->setSilent(silent);
}

} // namespace practice

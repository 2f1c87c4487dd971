/*
 * Publishes a person and a shared screen as two separate acts, each with its own sender and
 * devices. Both draw their picture through the one painter of m_hardware, which is set before the
 * camera is opened. Starting an act first ends the former one of its kind, and publish() passes
 * the media server's verdict to the caller.
 */
#include "practice/classmate/performer.h"

#include "practice/studio/sharedscreen.h"
#include "rtmp/stream.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {

constexpr auto betweenPointers = 100ms;

}

Performer::Performer(Scheduler& scheduler, HttpClient& http, Streams streams)
    : m_scheduler(scheduler), m_streams(std::move(streams)), m_hardware(scheduler),
      m_engine(media::makeEngine(scheduler, http, m_hardware))
{}

Performer::~Performer() = default;

void Performer::publish(Act& act, const QString& streamName, Answered answered)
{
    // Set before publishing, so that no answer is missed. Codes other than these three leave the
    // caller waiting.
    act.sender->onStatus = [answered = std::move(answered)](const QString& code) {
        if (code == "NetStream.Publish.Start"_L1)
            answered(true);
        else if (code == "NetStream.Publish.Denied"_L1 || code == "NetStream.Publish.BadName"_L1)
            answered(false);
    };
    act.sender->attach(act.camera.get());
    act.sender->attach(act.microphone.get());
    act.sender->publish(streamName);
}

void Performer::appear(const QString& streamName, bool withPicture, Answered answered)
{
    disappear();
    // Holds a copy of the look, so a later change shows only at the next appear().
    m_hardware.painter = [look = m_look](QSize size, std::chrono::milliseconds time) {
        return media::StandIns::paint(size, time, look);
    };
    m_person.sender = m_engine->sender(m_streams());
    m_person.microphone = m_engine->openMicrophone(m_engine->microphones().front(), {.suppressEcho = false});
    if (withPicture)
        m_person.camera = m_engine->openCamera(m_engine->cameras().front(), {.size = {320, 240}});
    publish(m_person, streamName, std::move(answered));
}

void Performer::disappear() { m_person = {}; }

void Performer::shareScreen(const QString& streamName, QSize size, Answered answered)
{
    closeScreen();
    m_hardware.painter = sharedscreen::paint;
    m_screen.sender = m_engine->sender(m_streams());
    m_screen.camera = m_engine->openCamera(m_engine->cameras().front(),
                                           {.size = size, .framesPerSecond = 5, .keyFrameInterval = 10});
    publish(m_screen, streamName, [this, answered = std::move(answered)](bool taken) {
        // Comes before the answer, because the caller reads isSharing() while handling it.
        m_isSharing = taken;
        answered(taken);
    });
    // The pointer's path is laid out for sharedscreen::size. On a screen half as wide, (200, 100)
    // becomes (100, 50).
    const double scale = double(size.width()) / sharedscreen::size.width();
    m_pointer = m_scheduler.every(betweenPointers, [this, scale] {
        const QPoint place = sharedscreen::pointer(m_scheduler.now()) * scale;
        m_screen.sender->sendData(u"onMouseData"_s,
                                  {Record{{u"mouseX"_s, place.x()}, {u"mouseY"_s, place.y()}}});
    });
}

void Performer::closeScreen()
{
    // Stopped first, as its ticks use the sender that is dropped below.
    m_pointer.cancel();
    m_isSharing = false;
    m_screen = {};
}

} // namespace practice

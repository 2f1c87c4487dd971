#include "media/devices/soundserver.h"

#include <QDeadlineTimer>
#include <pulse/pulseaudio.h>

using namespace std::chrono_literals;

namespace media {

namespace {

void letRun(pa_operation* question)
{
    if (question)
        pa_operation_unref(question);
}

} // namespace

SoundServer::SoundServer() : m_loop(pa_mainloop_new(), pa_mainloop_free), m_context(nullptr, pa_context_unref)
{}

bool SoundServer::hasLost(const QByteArray& microphone) const
{
    return m_known.contains(microphone) && !m_there.values().contains(microphone);
}

// It tells everybody at once that something is new, and answers within a few milliseconds what that is. One
// that hangs must not hold up the class.
void SoundServer::catchUp()
{
    if (!isConnected())
        connect();
    const QDeadlineTimer patience(200ms);
    int news = 0;
    do {
        pa_mainloop_prepare(m_loop.get(), m_awaitsAnswer ? 10'000 : 0);
        pa_mainloop_poll(m_loop.get());
        news = pa_mainloop_dispatch(m_loop.get());
    } while ((news > 0 || m_awaitsAnswer) && isConnected() && !patience.hasExpired());
    m_awaitsAnswer = false; // it is heard whenever it comes
}

bool SoundServer::isConnected() const
{
    return m_context && PA_CONTEXT_IS_GOOD(pa_context_get_state(m_context.get()));
}

void SoundServer::connect()
{
    m_awaitsAnswer = true;
    m_context.reset(pa_context_new(pa_mainloop_get_api(m_loop.get()), nullptr));
    const auto follow = [](pa_context* context, void* server) {
        if (pa_context_get_state(context) == PA_CONTEXT_READY)
            static_cast<SoundServer*>(server)->listen();
    };
    pa_context_set_state_callback(m_context.get(), follow, this);
    pa_context_connect(m_context.get(), nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);
}

void SoundServer::listen()
{
    m_there.clear();
    const auto hear = [](pa_context*, pa_subscription_event_type_t event, uint32_t number, void* self) {
        auto& server = *static_cast<SoundServer*>(self);
        if ((event & PA_SUBSCRIPTION_EVENT_TYPE_MASK) == PA_SUBSCRIPTION_EVENT_REMOVE)
            server.m_there.remove(number);
        else if (event != (PA_SUBSCRIPTION_EVENT_SOURCE | PA_SUBSCRIPTION_EVENT_CHANGE)) // of its volume
            server.ask();
    };
    pa_context_set_subscribe_callback(m_context.get(), hear, this);
    constexpr auto subjects = PA_SUBSCRIPTION_MASK_SOURCE | PA_SUBSCRIPTION_MASK_SERVER;
    letRun(pa_context_subscribe(m_context.get(), pa_subscription_mask_t(subjects), nullptr, nullptr));
    ask();
}

void SoundServer::ask()
{
    m_awaitsAnswer = true;
    const auto hearOfUsed = [](pa_context*, const pa_server_info* info, void* self) {
        if (info)
            static_cast<SoundServer*>(self)->m_used = info->default_source_name;
    };
    const auto hearOfOne = [](pa_context*, const pa_source_info* source, int end, void* self) {
        auto& server = *static_cast<SoundServer*>(self);
        if (source) {
            server.m_there.insert(source->index, source->name);
            server.m_known.insert(source->name);
        }
        if (end < 0) // nobody has listened for half a minute, and the answer is lost
            server.ask();
        else if (end)
            server.m_awaitsAnswer = false;
    };
    letRun(pa_context_get_server_info(m_context.get(), hearOfUsed, this));
    letRun(pa_context_get_source_info_list(m_context.get(), hearOfOne, this));
}

} // namespace media

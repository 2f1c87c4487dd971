#include "media/devices/soundserver.h"

#include <QDeadlineTimer>
#include <pulse/pulseaudio.h>

using namespace std::chrono_literals;

namespace media {

namespace {

void note(pa_context*, const pa_source_info* source, int, void* there)
{
    if (source)
        static_cast<QHash<quint32, QByteArray>*>(there)->insert(source->index, source->name);
}

void letRun(pa_operation* question)
{
    if (question)
        pa_operation_unref(question);
}

} // namespace

SoundServer::SoundServer() : m_loop(pa_mainloop_new(), pa_mainloop_free), m_context(nullptr, pa_context_unref)
{}

// What the server has said by now is enough: it tells everybody at once, and Qt asks it once more before it
// tells of a new microphone.
bool SoundServer::hasLost(const QByteArray& microphone)
{
    if (!m_context || !PA_CONTEXT_IS_GOOD(pa_context_get_state(m_context.get())))
        connect();
    while (pa_mainloop_iterate(m_loop.get(), 0, nullptr) > 0)
        ;
    return m_lost.contains(microphone);
}

void SoundServer::connect()
{
    m_there.clear();
    m_lost.clear();
    m_hasAnswered = false;
    m_context.reset(pa_context_new(pa_mainloop_get_api(m_loop.get()), nullptr));
    const auto follow = [](pa_context* context, void* server) {
        if (pa_context_get_state(context) == PA_CONTEXT_READY)
            static_cast<SoundServer*>(server)->listen();
    };
    pa_context_set_state_callback(m_context.get(), follow, this);
    pa_context_connect(m_context.get(), nullptr, PA_CONTEXT_NOAUTOSPAWN, nullptr);

    // It answers within a few milliseconds. One that hangs must not hold up the class.
    const QDeadlineTimer patience(200ms);
    while (!m_hasAnswered && !patience.hasExpired() &&
           PA_CONTEXT_IS_GOOD(pa_context_get_state(m_context.get()))) {
        pa_mainloop_prepare(m_loop.get(), 10'000);
        pa_mainloop_poll(m_loop.get());
        pa_mainloop_dispatch(m_loop.get());
    }
}

void SoundServer::listen()
{
    const auto hear = [](pa_context* context, pa_subscription_event_type_t event, uint32_t number,
                         void* self) {
        auto& server = *static_cast<SoundServer*>(self);
        switch (event & PA_SUBSCRIPTION_EVENT_TYPE_MASK) {
        case PA_SUBSCRIPTION_EVENT_NEW:
            server.m_lost.clear(); // Qt reads all names anew
            letRun(pa_context_get_source_info_by_index(context, number, note, &server.m_there));
            break;
        case PA_SUBSCRIPTION_EVENT_REMOVE:
            server.m_lost.insert(server.m_there.take(number));
            break;
        }
    };
    pa_context_set_subscribe_callback(m_context.get(), hear, this);
    letRun(pa_context_subscribe(m_context.get(), PA_SUBSCRIPTION_MASK_SOURCE, nullptr, nullptr));
    letRun(pa_context_get_source_info_list(
        m_context.get(),
        [](pa_context* context, const pa_source_info* source, int end, void* self) {
            auto& server = *static_cast<SoundServer*>(self);
            note(context, source, end, &server.m_there);
            server.m_hasAnswered = server.m_hasAnswered || end;
        },
        this));
}

} // namespace media

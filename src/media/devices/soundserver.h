#pragma once

#include <QByteArray>
#include <QHash>
#include <QSet>
#include <memory>

struct pa_context;
struct pa_mainloop;

namespace media {

// Knows which microphones were pulled out. Newer versions of Qt go on naming them until one is plugged in,
// and whoever opens one waits for it without end, or hears the loudspeaker.
class SoundServer
{
public:
    SoundServer();
    bool hasLost(const QByteArray& microphone);

private:
    void connect();
    void listen();

    std::unique_ptr<pa_mainloop, void (*)(pa_mainloop*)> m_loop;
    std::unique_ptr<pa_context, void (*)(pa_context*)> m_context;
    bool m_hasAnswered = false;
    QHash<quint32, QByteArray> m_there; // by the server's own number
    QSet<QByteArray> m_lost;
};

} // namespace media

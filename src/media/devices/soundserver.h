#pragma once

#include <QByteArray>
#include <QHash>
#include <QSet>
#include <memory>

struct pa_context;
struct pa_mainloop;

namespace media {

// Knows of microphones what Qt doesn't tell. Older versions keep back which one the desktop uses. Newer ones
// go on naming those that were pulled out until another comes, and whoever opens one waits for it without
// end, or hears the loudspeaker.
class SoundServer
{
public:
    SoundServer();
    void catchUp(); // with what has happened; the others say how it was then
    bool uses(const QByteArray& microphone) const { return m_used == microphone; }
    bool hasLost(const QByteArray& microphone) const;

private:
    bool isConnected() const;
    void connect();
    void listen();
    void ask();

    std::unique_ptr<pa_mainloop, void (*)(pa_mainloop*)> m_loop;
    std::unique_ptr<pa_context, void (*)(pa_context*)> m_context;
    bool m_awaitsAnswer = false;
    QByteArray m_used;
    QHash<quint32, QByteArray> m_there; // by the server's own number
    QSet<QByteArray> m_known;           // all that were ever there
};

} // namespace media

#pragma once

#include <QByteArray>
#include <QHash>
#include <QSet>
#include <memory>

struct pa_context;
struct pa_mainloop;

namespace media {

// Knows which microphones were pulled out. Newer versions of Qt go on naming those until another comes, and
// whoever opens one waits for it without end, or hears the loudspeaker.
class SoundServer
{
public:
    SoundServer();
    void catchUp(); // with what has happened; hasLost() says how it was then
    bool hasLost(const QByteArray& microphone) const;

private:
    bool isConnected() const;
    void connect();
    void listen();
    void ask();

    std::unique_ptr<pa_mainloop, void (*)(pa_mainloop*)> m_loop;
    std::unique_ptr<pa_context, void (*)(pa_context*)> m_context;
    bool m_awaitsAnswer = false;
    QHash<quint32, QByteArray> m_there; // by the server's own number
    QSet<QByteArray> m_known;           // all that were ever there
};

} // namespace media

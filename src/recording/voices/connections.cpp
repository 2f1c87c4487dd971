#include "recording/voices/connections.h"

#include "media/engine.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace recording {

namespace {

constexpr auto patience = 2s; // before it is said that nothing gets through
constexpr auto betweenQuestions = 5s;
constexpr auto longestStand = 4s;        // of the class, whoever it waits for
constexpr auto untilTrust = 1s;          // when nobody doubts any more
constexpr quint64 mostOfGreeting = 5000; // bytes, with the handshake
constexpr int mostInVain = 2;            // new connections in a row
constexpr auto restOfMute = 1min;

} // namespace

Connections::Connections(Playback& playback)
    : m_playback(playback), m_reconnection(playback.platform.scheduler, [this] { connect(); })
{
    playback.gate.on<ReadinessGate::Changed>(m_life, [this] {
        watch();
        renew();
    });
}

// A film or a shared screen that waits in vain may have gone the same way as the voices, which need nothing
// as long as the class stands still.
void Connections::watch()
{
    if (!m_playback.gate.isWanted() || m_playback.gate.runs())
        m_stand.cancel();
    else if (!m_stand.active())
        m_stand = m_playback.platform.scheduler.after(longestStand, [this] {
            m_stand = m_playback.platform.scheduler.every(untilTrust / 2, [this] { doubt(); });
        });
}

void Connections::open()
{
    m_hold = m_playback.gate.hold(ReadinessGate::Connection);
    connect();
}

// An attempt that is replaced by the next one says nothing any more.
void Connections::connect()
{
    use(m_playback.platform.connections());
    m_main->connect(m_playback.configuration.streams, {});
}

void Connections::use(std::unique_ptr<rtmp::Connection> connection)
{
    m_main = std::move(connection);
    m_main->onStatus = [this](const rtmp::Status& status) { hear(status); };
    m_main->onCall = [this](const QString& method, const ValueList& arguments) -> Value {
        if (method == "onStatus"_L1 && !arguments.empty())
            m_isIdle |= arguments.front().toRecord().text(u"code") == "IdleTimeOut"_L1;
        return method == "onBWCheck"_L1 ? Value(0) : Value();
    };
}

bool Connections::doubt()
{
    if (!m_main || !m_main->isConnected())
        return true; // that is known
    Scheduler& scheduler = m_playback.platform.scheduler;
    if (m_main->bytesReceived() > mostOfGreeting) {
        m_inVain = 0;
        m_isMute.cancel();
    } else if (m_inVain >= mostInVain) {
        m_inVain = 0;
        m_isMute = scheduler.after(restOfMute, [] {});
    }
    if (m_isMute.active())
        return false;
    m_trust = scheduler.after(untilTrust, [this] { trust(); });
    if (m_answered.active())
        return true;
    if (!m_spare) {
        trySpare();
    } else if (hasAnswered()) {
        trust();
        m_answered = scheduler.after(betweenQuestions, [] {});
    }
    return true;
}

void Connections::trySpare()
{
    if (!notice().isShown() && !m_telling.active())
        m_telling = m_playback.platform.scheduler.after(patience, [this] {
            notice().show(Texts::bundle().text(u"connectionLost"_s), Texts::bundle().text(u"connecting"_s));
        });
    // A server says at once whether there can be another stream, also while it looks for what was recorded.
    m_receivedBefore = m_main->bytesReceived();
    m_question = m_main->stream();
    m_spare = m_playback.platform.connections();
    m_spare->onStatus = [this](const rtmp::Status& status) {
        const bool isOpen = status.kind == rtmp::Status::Connected;
        if (isOpen && hasAnswered())
            return;
        auto spare = std::move(m_spare); // another one is tried if this has failed
        if (!isOpen)
            return;
        trust();
        use(std::move(spare));
        ++m_inVain;
        m_share.reset(); // it went the same way
        m_isRenewed = true;
        renew();
    };
    m_spare->connect(m_playback.configuration.streams, {});
}

bool Connections::hasAnswered() const { return m_main->bytesReceived() != m_receivedBefore; }

void Connections::trust()
{
    m_trust.cancel();
    m_telling.cancel();
    m_question.reset();
    m_spare.reset();
    if (!m_reconnection.isRunning())
        notice().hide();
}

void Connections::hear(const rtmp::Status& status)
{
    if (status.kind == rtmp::Status::Connected)
        opened();
    else if (status.kind == rtmp::Status::Closed && m_isIdle)
        connect();
    else if (status.kind == rtmp::Status::Closed || !m_reconnection.isRunning())
        lost();
    else
        m_reconnection.failed();
}

void Connections::opened()
{
    const bool isFirst = !std::exchange(m_wasOpen, true);
    m_isRenewed = std::exchange(m_isIdle, false) || m_isRenewed;
    m_reconnection.end();
    const auto hold = std::move(m_hold); // until everybody has begun to load
    if (isFirst)
        raise<Opened>();
    else if (m_isRenewed)
        renew();
    else
        raise<Returned>();
}

void Connections::renew()
{
    if (m_isRenewed && m_playback.gate.isWanted()) {
        m_isRenewed = false;
        raise<Renewed>();
    }
}

void Connections::lost()
{
    m_isIdle = m_isRenewed = false;
    trust();
    m_hold = m_playback.gate.hold(ReadinessGate::Connection);
    m_share.reset();
    m_reconnection.begin();
    raise<Lost>();
}

std::unique_ptr<media::Player> Connections::player() const
{
    if (!m_main || !m_main->isConnected())
        return nullptr;
    return m_playback.platform.media.player(m_main->stream());
}

std::unique_ptr<media::Player> Connections::sharePlayer(const QString& address)
{
    if (m_main && address == m_main->address()) {
        m_share.reset(); // what becomes of it concerns nobody now
        return player();
    }
    if (m_share && m_share->isConnected() && m_share->address() == address)
        return m_playback.platform.media.player(m_share->stream());
    m_share = m_playback.platform.connections();
    m_share->onStatus = [this](const rtmp::Status& status) {
        hearShare(status.kind == rtmp::Status::Connected);
    };
    m_share->connect(address, {});
    return nullptr;
}

void Connections::hearShare(bool isOpen)
{
    if (!isOpen)
        m_share.reset(); // the next share tries again
    raise(ShareServer{isOpen});
}

} // namespace recording

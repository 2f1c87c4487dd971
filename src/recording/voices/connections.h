#pragma once

#include "media/player.h"
#include "recording/playback/playback.h"
#include "recording/voices/reconnection.h"

namespace recording {

// The media servers of a past class: the main one, with its cameras and microphones, and the one that a
// shared screen lies on. While the main one can't be reached the clock is held.
class Connections final : public EventTarget
{
public:
    struct Opened // the main one, for the first time
    {
        static constexpr auto name = "opened";
    };
    struct Lost // what was played there stands still for ever
    {
        static constexpr auto name = "lost";
    };
    struct Returned // after it was lost
    {
        static constexpr auto name = "returned";
    };
    // As Returned, but nothing is skipped: the server had closed it as idle, or it was dead without a word.
    // What stands still keeps its last picture, so this comes only when the class goes on.
    struct Renewed
    {
        static constexpr auto name = "renewed";
    };
    struct ShareServer // is open, or can't be reached, or is lost
    {
        static constexpr auto name = "shareServer";
        bool isOpen = false;
    };

    explicit Connections(Playback& playback);

    void open();                                   // the main one, and again whenever it is lost
    std::unique_ptr<media::Player> player() const; // on the main one; none while that isn't open
    // Somebody waits, and nothing comes: told again and again, until something does. Meanwhile a new
    // connection is tried beside it, which takes its place if it is open before the old one has said
    // anything. False when that has helped nothing: the server lets everybody in and says no more. A live
    // class has rtmp::Connection::doubt() instead: it is joined anew.
    bool doubt();

    // On the server of a shared screen, which may be the main one. None while that isn't open: it is being
    // opened then, and ShareServer follows.
    std::unique_ptr<media::Player> sharePlayer(const QString& address);

    NotificatorManager& notice() { return m_reconnection.notice(); } // of a lost connection

private:
    void connect();
    void use(std::unique_ptr<rtmp::Connection> connection); // as the main one
    void watch();
    void trySpare();
    bool hasAnswered() const;
    void trust();
    void hear(const rtmp::Status& status);
    void opened();
    void renew();
    void lost();
    void hearShare(bool isOpen);

    Playback& m_playback;
    std::unique_ptr<rtmp::Connection> m_main, m_share;
    // While the main one may be dead.
    std::unique_ptr<rtmp::Connection> m_spare;
    std::unique_ptr<rtmp::Stream> m_question; // to the main one
    quint64 m_receivedBefore = 0;
    int m_inVain = 0; // new ones in a row that have brought nothing
    Reconnection m_reconnection;
    ReadinessGate::Hold m_hold;
    bool m_wasOpen = false;
    bool m_isIdle = false;    // the server has announced that it will close
    bool m_isRenewed = false; // and nobody has heard of it yet
    Timer m_stand;            // while the class stands still
    Timer m_trust;
    Timer m_telling;  // that nothing gets through
    Timer m_answered; // runs while the main one has just shown that it is there
    Timer m_isMute;   // runs while the server isn't asked again
    Lifetime m_life;
};

} // namespace recording

#pragma once

#include "net/http.h"
#include "practice/classmate/performer.h"
#include "practice/habits/habits.h"
#include "practice/studio/sharedscreen.h"
#include "rtmp/connection.h"

namespace practice {

// Somebody else in a class: enters through a link as the tablet's client does, and does what it is told. It
// shares the link to the media server with that client, and nothing else.
class Classmate
{
public:
    struct Network
    {
        HttpClient& http;
        rtmp::Connector media;
        int port = 1935;                       // of the media server
        const Habits& habits = Habits::none(); // of this client
    };
    Classmate(Scheduler& scheduler, Network network);

    void join(const QString& link, const QString& name);
    void leave();
    std::function<void()> onJoined;
    std::function<void(const QString& reason)> onOut; // not let in, or no longer in

    bool isIn() const { return m_isConfirmed && m_main->isConnected() && !m_self.isEmpty(); }
    bool mayWrite() const { return m_mayWrite; } // on the whiteboard
    int id() const { return m_self.integer(u"userID"); }
    const Record& self() const { return m_self; }   // as the server describes this user
    const Record& entry() const { return m_entry; } // the class, as the link resolved to it
    QString service() const { return m_service; }   // address of the web service

    rtmp::Connection& main() { return *m_main; }
    rtmp::Connection& streaming() { return *m_streaming; }
    void call(const QString& method, const ValueList& arguments = {}) { m_main->call(method, arguments); }

    void say(const QString& words); // to the whole class

    // When the presenter offers camera or microphone. Who accepts is seen and heard from then on.
    enum class Offers { Refuse, Accept, Ignore };
    Offers offers = Offers::Refuse;

    // Only who holds a control may share.
    void shareScreen(QSize size = sharedscreen::size);
    void closeScreen();
    // A file of the media server, for the whole class.
    void showFilm(const QString& title, const QString& address);
    // How this client arranges the videos, which all others follow: "max", "click", "upd", "ful", "ver",
    // "nor" or "res", and whose video is big.
    void arrangeVideos(const QString& action, const QString& user);

    // Every call of the server on the main connection, after this object has looked at it.
    std::function<void(const QString& method, const ValueList& arguments)> onCall;

private:
    void resolved(const HttpReply& reply);
    void connect();
    Value take(const QString& method, const ValueList& arguments);
    Value takeStreaming(const QString& method, const ValueList& arguments);
    void tellIfIn();
    void answerOffer(const Record& offer);
    void takeControl(const Record& control, const QString& type, const QString& streamBase);
    void giveBack(const Record& control);
    void out(const QString& reason);

    Scheduler& m_scheduler;
    Network m_network;
    QString m_service;
    QString m_name;
    Record m_entry;
    Record m_self;
    bool m_mayWrite = false;
    bool m_isConfirmed = false; // by the streaming server
    QString m_streamingServer;  // its own name for itself
    bool m_wasIn = false;
    std::unique_ptr<rtmp::Connection> m_main;
    std::unique_ptr<rtmp::Connection> m_streaming;
    void writeShare(const QString& status, const QString& streamName);
    void writeFilm(const QString& change, const QString& action);
    QString textOf(const QString& name) const; // in a record
    std::chrono::milliseconds sessionTime() const { return m_scheduler.now() - m_sessionBegin; }

    Performer m_performer;
    QSize m_screenSize; // that is shared
    std::unique_ptr<rtmp::SharedObject> m_shares, m_arrangements, m_sizes, m_films;
    Scheduler::Duration m_sessionBegin{0}; // as the server counts
    Scheduler::Duration m_arrival{0};
    struct Film
    {
        QString title, address;
        Scheduler::Duration begin{0};
        Timer progress;
    };
    std::optional<Film> m_film;
    HttpCall m_resolving;
};

} // namespace practice

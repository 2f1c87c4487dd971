#pragma once

#include "net/http.h"
#include "practice/server/mediaserver.h"
#include "practice/server/pastclasses.h"
#include "practice/server/website.h"
#include "rtmp/memorywire.h"

namespace practice {

// The practice classroom: classes with everything that a client meets on the other side. It has no socket of
// its own. Tests reach it in memory, on their own clock; the program puts sockets around it.
class PracticeRoom
{
public:
    explicit PracticeRoom(Scheduler& scheduler, Addresses addresses = {});
    ~PracticeRoom();

    // One class that is on is there from the start; its presenter is Petra Stone. The verbs below are about
    // it, or about the class that was entered with use().
    School& school() { return m_school; }
    Lesson& lesson() { return *m_lesson; }
    void use(Lesson& lesson) { m_lesson = &lesson; }
    Classroom& classroom() { return m_media.classroom(*m_lesson); }
    QString presenterLink() const { return link(*m_lesson, true); }
    QString attendeeLink() const { return link(*m_lesson, false); }
    QString link(const Lesson& lesson, bool forPresenter) const;
    QString recordingLink(const Lesson& lesson) const;

    // How clients in memory get here.
    rtmp::Connector connector() { return m_wire.connector(); }
    HttpClient& http() { return *m_http; }

    // How a program does.
    void accept(std::unique_ptr<rtmp::Transport> transport) { m_media.accept(std::move(transport)); }
    WebReply answer(const WebRequest& request) { return m_website.answer(request); }
    void setAddresses(const Addresses& addresses) { m_addresses = addresses; }

    // What goes wrong. Each "next" holds once.
    void refuseNext(const QString& code);                      // whoever wants to enter, as "3": locked
    void failNext(const QString& method, const QString& code); // of the web service, as "resolveurl"
    void breakNext(const QString& path, int status, const QByteArray& body = {}); // of a page
    void refuseStreamingNext();                // the same, by the streaming server
    void redirectNext(const QString& address); // to another streaming server
    // One of the two media servers of a class hangs up and lets nobody in, until it is given back.
    enum class Server { Main, Streaming };
    void takeAway(Server server, bool isAway = true);
    void setSilent(bool silent);                   // takes everything and answers nothing
    bool ignores(const WebRequest& request) const; // because it is silent

    // What happens in the class. People are known by their name or their id; who is not there, to those
    // nothing happens.
    User* findOnline(const QString& user); // or none
    void dropConnections(const QString& user);
    void vanish(const QString& user);      // gone without a word: whoever is there goes on seeing him
    void secondLogin(const QString& user); // from elsewhere
    void block(const QString& user, bool blocked = true);
    void grant(const QString& user, const QString& type); // audio, video or writing, as the presenter does
    void rename(const QString& user, const QString& name);
    void setGroup(const QString& user, const QString& id, const QString& name, bool leads = false);
    // Some media servers do. Clients can only count on it for what is said to everybody.
    void numberPrivateMessages(bool on = true);
    void announceRecording(const QString& user);
    void publishPoll(const QString& user, const Polls::Poll& poll);
    void closePoll();
    void shareResults(bool shared);
    void endClass();
    // Any other call that a media server makes on this user's client.
    void callClient(const QString& user, const QString& method, const ValueList& arguments);

    // What is there before anybody comes.
    void layOutSamples(); // tabs with one shape of every kind, a presentation and a document
    int addTab(const QString& label, const QString& type, const QString& path);
    int openFile(const QString& title); // a document of the library; -1 when it has none
    void completeTab(int tab, const QString& path);
    // A switch of the classroom configuration, such as "strmSC" or "txtLg".
    void configure(const QString& setting, const QString& value);

    // Streams that lie ready at rtmp://HOST/recorded and rtmp://HOST/cfx/st. "film", "ann_v_1" and "ben_v_1"
    // show somebody, "ben_a_1" is a voice, "screen_1" a screen with its pointer.
    RecordedStreams& recorded() { return m_media.recorded(); }

    // Past classes, in the list of them and under recordingLink().
    Lesson& addPastClass(const PastLesson& past);
    void lose(const QString& name, bool isLost = true); // a document, as "mediaSync", or a stream
    void closeRecorded(bool isClosed = true); // the server of recorded streams hangs up and lets nobody in
    void idleOut();                           // it takes everybody for gone

private:
    void addRecordings();
    template <class Function>
    void with(const QString& user, Function function);

    Addresses m_addresses;
    School m_school;
    Lesson* m_lesson;
    MediaServer m_media;
    PastClasses m_past;
    Website m_website;
    rtmp::MemoryWire m_wire;
    std::unique_ptr<HttpClient> m_http;
    bool m_isSilent = false;
};

} // namespace practice

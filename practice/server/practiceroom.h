#pragma once

#include "net/http.h"
#include "practice/server/mediaserver.h"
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

    // How clients in memory get here.
    rtmp::Connector connector() { return m_wire.connector(); }
    HttpClient& http() { return *m_http; }

    // How a program does.
    void accept(std::unique_ptr<rtmp::Transport> transport) { m_media.accept(std::move(transport)); }
    WebReply answer(const WebRequest& request) { return m_website.answer(request); }
    void setAddresses(const Addresses& addresses) { m_addresses = addresses; }

    // Things that happen in a class. People are known by their name or their id; what names nobody does
    // nothing.
    void refuseNext(const QString& code) { m_media.refuseNext(code); }
    void redirectNext(const QString& address) { m_media.redirectNext(address); }
    void setSilent(bool silent);                   // takes everything and answers nothing
    bool ignores(const WebRequest& request) const; // because it is silent
    // A switch of the classroom configuration, such as "strmSC" or "txtLg". Clients read it when they enter.
    void configure(const QString& setting, const QString& value)
    {
        m_website.documents().configure(setting, value);
    }
    void dropConnections(const QString& user);
    void endClass();
    // Fills the whiteboard: a tab with one shape of every kind, a presentation and a document.
    void layOutSamples();
    int addTab(const QString& label, const QString& type, const QString& path);
    void completeTab(int tab, const QString& path);
    void block(const QString& user, bool blocked = true);
    void secondLogin(const QString& user); // from elsewhere
    void grant(const QString& user,
               const QString& control); // "audio", "video" or "writing", as its presenter does
    void rename(const QString& user, const QString& name);
    void setGroup(const QString& user, const QString& id, const QString& name);
    void announceRecording(const QString& user);
    void publishPoll(const QString& user, const ClassCalls::Poll& poll);
    void closePoll();
    void shareResults(bool shared);
    // Any other call that a media server makes on this user's client.
    void callClient(const QString& user, const QString& method, const ValueList& arguments);

private:
    template <class Function>
    void with(const QString& user, Function function);

    Addresses m_addresses;
    School m_school;
    Lesson* m_lesson;
    MediaServer m_media;
    Website m_website;
    rtmp::MemoryWire m_wire;
    std::unique_ptr<HttpClient> m_http;
    bool m_isSilent = false;
};

} // namespace practice

/*
 * Shows the real poll windows with a single object standing in for both the web service and the
 * class's server. The question travels as an XML reply prepared by write() and posted by send(),
 * while votes are put into an in-memory shared object. Nothing posted arrives until the manual
 * scheduler is settled, so a caller first prepares the reply, then opens the poll, then settles.
 * The author's side needs none of this and is filled directly.
 */
#include "app/gallery/samplepoll.h"

#include "base/delimited.h"
#include "people/polls/pollhost.h"
#include "shell/texts.h"

#include <QXmlStreamWriter>

using namespace Qt::StringLiterals;

// Service and server of the poll at once.
struct SamplePoll::Class final : HttpClient
{
    // With no reply prepared, nothing is posted and done is never called, so the request stays
    // open. Otherwise done runs from the scheduler after send() has returned, and gets the reply
    // as it is at that moment, not as it was when asked.
    HttpCall send(const HttpRequest&, Done done) override
    {
        const auto pending = std::make_shared<int>();
        if (!reply.isEmpty())
            time.post([this, done = std::move(done), pending] {
                done({HttpReply::Answered, 200, {}, reply});
            });
        return HttpCall(pending, [] {});
    }
    void sendDetached(const HttpRequest&, Done) override {}

    // What the poll window sees of the class: an attendee called Ann, with participants, answers
    // and shared objects taken from the surrounding Class by reference.
    struct Host final : people::PollHost
    {
        explicit Host(Class& its) : m_its(its) {}
        QString pollApi() const override { return u"https://polls"_s; }
        QString account() const override { return {}; }
        QString userCode() const override { return {}; }
        int userId() const override { return 0; }
        QString userName() const override { return u"Ann"_s; }
        bool isAttendee() const override { return true; }
        std::shared_ptr<RecordList> participants() const override { return m_its.others; }
        RecordList& answers() override { return m_its.answers; }
        bool sendAnswer(int, int) override { return true; }
        std::unique_ptr<rtmp::SharedObject> pollRecord() override
        {
            return m_its.objects.open(u"rec_poll"_s);
        }
        void log(int, const QString&) override {}

    private:
        Class& m_its;
    };

    void write(const QString& question, const QStringList& options)
    {
        // Emptied first, so that nothing of an earlier question is left in the reply.
        reply.clear();
        QXmlStreamWriter xml(&reply);
        xml.writeStartElement(u"r"_s);
        xml.writeAttribute(u"stat"_s, u"ok"_s);
        xml.writeStartElement(u"getpoll"_s);
        xml.writeStartElement(u"poll"_s);
        xml.writeTextElement(u"Q"_s, question);
        for (const QString& option : options)
            xml.writeTextElement(u"O"_s, option);
        // Closes the elements still open, from the poll outwards to the root, which is why none is
        // ended by hand.
        xml.writeEndDocument();
    }
    // Adds one more person to the class and, if the option is above zero, that person's answer.
    // Options count from 1; zero stands for somebody who hasn't voted.
    void vote(int option)
    {
        static const QStringList names{
            u"Ann Marsh"_s,       u"Ben Okafor"_s,
            u"ليلى حداد"_s,       u"Maximiliane Katharina von Hohenstein-Oberwallersdorf"_s,
            u"Chloé Dubois"_s,    u"Zoë"_s,
            u"Dmitri Petrenko"_s, u"Yuki Mori"_s};
        // Id and name are both taken from the count before the person is added. The ninth gets id
        // 9 and, as 8 % 8 is 0, the first name again.
        const QString id = QString::number(others->count() + 1);
        others->append({{u"userInfo"_s,
                         Record{{u"userID"_s, id}, {u"userName"_s, names[others->count() % names.size()]}}}});
        // The person's id is the key, so each has one answer in the object. In the frame the id
        // comes first and the option is the eighth field.
        if (option > 0)
            objects.set(u"rec_poll"_s, id,
                        delimited::frame({id, {}, {}, {}, {}, {}, {}, QString::number(option)}));
    }

    // Declared before the objects, which are built with it.
    ManualScheduler time;
    QByteArray reply;
    std::shared_ptr<RecordList> others = std::make_shared<RecordList>();
    RecordList answers{{u"attempeterID"_s, u"optionNum"_s, u"userName"_s}};
    rtmp::MemoryObjects objects{time};
};

// The window and its host refer to m_class throughout, so m_class is declared first and outlives
// them. m_size also precedes the window, so resize can store into it at any time.
SamplePoll::SamplePoll()
    : m_class(std::make_unique<Class>()),
      m_window(std::make_unique<Class::Host>(*m_class),
               {.scheduler = m_class->time,
                .http = *m_class,
                .textOf = [](const QString& key) { return Texts::bundle().text(key); },
                .tell = [](const QString&) {},
                .room = [] { return QSizeF(); },
                .resize =
                    [this](const QSizeF& size) {
                        m_size = size;
                        emit resized();
                    }})
{}

// Defined here because the unique_ptr can delete Class only where its full definition is known.
SamplePoll::~SamplePoll() = default;
QObject* SamplePoll::window() { return &m_window; }

// Nothing settles the scheduler afterwards, so even a reply that was prepared earlier isn't
// delivered by this call.
void SamplePoll::wait() { m_window.openPollHandler({}); }

void SamplePoll::ask(const QString& question, const QStringList& options)
{
    m_class->write(question, options);
    m_window.openPollHandler({});
    m_class->time.settle();
}

void SamplePoll::share(const QString& question, const QStringList& options, const QList<int>& votes,
                       int participants)
{
    m_class->write(question, options);
    // Each vote needs a voter of its own. Votes of 2 and 1 make two people who chose option 1 and
    // one who chose option 2; with 5 participants, the loop below adds two who didn't vote. More
    // votes than participants simply make a larger class.
    for (int i = 0; i < votes.size(); ++i) {
        for (int vote = 0; vote < votes[i]; ++vote)
            m_class->vote(i + 1);
    }
    while (m_class->others->count() < participants)
        m_class->vote(0);
    m_class->objects.set(u"rec_poll"_s, u"pollPublisherInfo"_s, delimited::frame({}));
    m_window.readValuesFromFSO();
    m_class->time.settle();
    m_class->time.settle();
}

void SamplePoll::edit(const QString& question, const QStringList& options)
{
    m_author.newPollInEditedMode({question, options});
}

void SamplePoll::list(const QStringList& questions)
{
    std::vector<Record> polls;
    // Ids start at 1, since the size is read before the poll is added.
    for (const QString& question : questions)
        polls.push_back({{u"id"_s, QString::number(polls.size() + 1)}, {u"label"_s, question}});
    m_author.createPollListView(polls, {});
}

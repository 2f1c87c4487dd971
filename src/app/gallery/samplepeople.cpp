/*
 * Feeds a real chat window and a real attendee list with made-up people, without a server. For the
 * chat, messages are put into in-memory shared objects, and the manual scheduler must be settled
 * before what is posted to it takes effect. For the list, records are built in a shared
 * RecordList, which the host hands to the window when asked. User 1 is the one at the screen, and
 * the others are numbered from 2.
 */
#include "app/gallery/samplepeople.h"

#include "app/gallery/samplelogic.h"
#include "people/chat/chatmarkup.h"
#include "shell/texts.h"

using namespace Qt::StringLiterals;

namespace {

QString textOf(const QString& key) { return Texts::bundle().text(key); }

// The chat's way to the class. It keeps references to the scheduler and the objects, so both must
// outlive it; SampleChat declares them before its window, so they are built earlier and destroyed
// later.
class SampleLink final : public people::ClassLink
{
public:
    SampleLink(Scheduler& time, rtmp::MemoryObjects& objects) : m_time(time), m_objects(objects) {}
    bool call(const QString&, const ValueList& arguments) override // comes back, but never inside the call
    {
        // The first argument is copied into the task, since the list itself may be gone by the
        // time the scheduler runs it. The list must therefore not be empty. The key is fixed, so a
        // second message of one's own replaces the first under it.
        m_time.post(
            [this, record = arguments.front()] { m_objects.set(u"rec_chatall"_s, u"own"_s, record); });
        return true;
    }
    std::unique_ptr<rtmp::SharedObject> sharedObject(const QString& name) override
    {
        return m_objects.open(name);
    }
    int userId() const override { return 1; }
    QString userName() const override { return u"Petra Stone"_s; }
    bool isPresenter() const override { return true; }
    std::shared_ptr<RecordList> participants() const override
    {
        auto others = std::make_shared<RecordList>(QStringList{u"userInfo.userID"_s, u"userInfo.userName"_s});
        // The count is read before the person is appended, so the three get the ids 2, 3 and 4,
        // after the user's own 1. The talk below uses the same ids and names.
        for (const QString& name : {u"Ann"_s, u"Bartholomew Featherstonehaugh-Montgomery"_s, u"عمر الصغير"_s})
            others->append(
                {{u"userInfo"_s, Record{{u"userID"_s, others->count() + 2}, {u"userName"_s, name}}}});
        return others;
    }

private:
    Scheduler& m_time;
    rtmp::MemoryObjects& m_objects;
};

// Answers the list's questions about its surroundings with fixed values, apart from the
// participants. These come through a reference to the owner's pointer, not a copy of it, because
// show() puts a new list there and the host must hand out that one.
class SampleListHost final : public people::ListHost
{
public:
    explicit SampleListHost(std::shared_ptr<RecordList>& participants) : m_participants(participants) {}
    std::shared_ptr<RecordList> participants() const override { return m_participants; }
    QString userId() const override { return u"1"_s; }
    QString groupId() const override { return u"-1"_s; }
    bool isSessionOn() const override { return true; }
    bool asksBeforeVideo() const override { return false; }
    int numAllowedVideos() const override { return 6; }
    int videosOf(const QString&) const override { return 0; }
    void updateParticipantControls(const QString&, const QString&, const QString&) override {}
    bool UserControlUFC(const Record&) override { return true; }
    bool requestVideoControlAccessFromAttendee(const Record&) override { return true; }

private:
    std::shared_ptr<RecordList>& m_participants;
};

// Each says in what he differs from Ann, who has both devices and no control.
const std::pair<QString, std::vector<std::pair<QString, const char*>>> sampleUsers[] = {
    {u"Ann"_s, {}},
    {u"Paul Green"_s, {{u"userType"_s, "p"}}},
    {u"Bartholomew Featherstonehaugh-Montgomery, second class"_s,
     {{u"userRaisehand"_s, "1"}, {u"OS"_s, "android"}}},
    {u"عمر الصغير"_s,
     {{u"userVideo"_s, "true"},
      {u"userAudio"_s, "true"},
      {u"videoStatus"_s, "videoStarted"},
      {u"audioStatus"_s, "audioUnMuted"}}},
    {u"Bo"_s, {{u"userVideo"_s, "waiting"}, {u"userAudio"_s, "waiting"}, {u"userWriting"_s, "true"}}},
    {u"Chloé"_s, {{u"userAudio"_s, "true"}, {u"audioStatus"_s, "audioMuted"}, {u"OS"_s, "linux"}}},
    {u"Dan"_s, {{u"userVideoDevice"_s, ""}, {u"userAudioDevice"_s, ""}}},
    {u"Eve"_s, {{u"userBlocked"_s, "blocked"}}},
    {u"Finn"_s, {{u"userRaisehand"_s, "1"}}},
};

} // namespace

// The link takes m_time and m_objects by reference. Their place before m_window in the class is
// what makes them ready here.
SampleChat::SampleChat() : m_window(std::make_unique<SampleLink>(m_time, m_objects), m_time, textOf)
{
    m_window.joined();
    // Runs what joining has posted, so that the window is ready for messages when the constructor
    // ends.
    m_time.settle();
}

// Puts a message into the shared objects as if another user had sent it, bypassing the window's
// own sending.
void SampleChat::say(int id, const QString& name, const QString& words, const QString& to)
{
    const people::ChatRecord record{.senderId = QString::number(id),
                                    .senderName = name,
                                    .markup = people::markupOf(words),
                                    .receiverId = to};
    // The receiver decides which object takes the record. The running number keeps keys distinct
    // even when the same person writes twice to the same receiver: a first message from 9 to 1 is
    // stored as "9_1_1", the next as "9_1_2".
    const bool isPrivate = to != people::ChatRecord::everybody;
    m_objects.set(isPrivate ? u"private_all"_s : u"rec_chatall"_s,
                  u"%1_%2_%3"_s.arg(id).arg(to).arg(++m_count), record.text());
    m_time.settle();
}

void SampleChat::talk()
{
    say(2, u"Ann"_s, u"Good morning! Is x² the same as 2x?"_s);
    say(3, u"Bartholomew Featherstonehaugh-Montgomery"_s, u"No 🙂"_s);
    say(4, u"عمر الصغير"_s, u"صباح الخير، هل الواجب في صفحة 7 أم صفحة 8؟"_s);
    // The user's own words go through the window's draft and sendText, unlike the three above.
    // What the link posts in answer runs only in the settle after it.
    m_window.setDraft(u"Page 8, exercises 3 to 5. Please bring a ruler and a pair of compasses on Monday."_s);
    m_window.sendText();
    m_time.settle();
}

// Receiver 1 is the user at the screen, so this goes to the private object. Sender 9 isn't among
// the link's participants, which makes him somebody who has left.
void SampleChat::farewell() { say(9, u"Dan"_s, u"I have to go, see you tomorrow."_s, u"1"_s); }
void SampleChat::notice() { say(2, u"Ann"_s, u"I don't understand it."_s, u"1"_s); }

SampleAttendees::SampleAttendees()
    : m_window(std::make_unique<SampleListHost>(m_participants),
               {.scheduler = stoppedTime, .textOf = textOf, .desktopApp = u"linux"_s})
{}

// Replaces the whole list before the window loads it, so a second call doesn't add to the people
// of the first.
void SampleAttendees::show(bool asPresenter, int count)
{
    m_participants = std::make_shared<RecordList>();
    for (int i = 0; i < count; ++i) {
        // The nine samples repeat when more are wanted: with a count of 10, the last has i = 9, so
        // he is Ann again, but with id 11. A count of zero leaves the list empty.
        const auto& [name, differences] = sampleUsers[size_t(i) % std::size(sampleUsers)];
        Record user{{u"userID"_s, i + 2},        {u"userName"_s, name},       {u"userType"_s, "a"},
                    {u"userVideoDevice"_s, "c"}, {u"userAudioDevice"_s, "m"}, {u"userVideo"_s, "false"},
                    {u"userAudio"_s, "false"},   {u"userWriting"_s, "false"}, {u"groupID"_s, "-1"}};
        // Only what differs is listed for each sample, so these values must be set after the
        // defaults above to replace them.
        for (const auto& [field, value] : differences)
            user.set(field, value);
        m_participants->append({{u"userInfo"_s, user}, {u"connectTime"_s, i}});
    }
    m_window.loadAttendeeList({{u"user"_s, Record{{u"userName"_s, "Petra Stone"},
                                                  {u"userType"_s, asPresenter ? "p" : "a"},
                                                  {u"groupID"_s, "-1"}}}});
    m_window.setEnableDisableRhBtn(u"2"_s);
}

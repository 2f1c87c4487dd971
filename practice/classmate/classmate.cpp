/*
 * Takes part in a class over two RTMP connections. The web service resolves the link into m_entry,
 * from which connect() addresses both servers; their calls then fill m_self and m_isConfirmed.
 * Either server may be ready first, so both paths end in tellIfIn(), which announces the join when
 * isIn() holds. Shares, films and video arrangements are written as records into shared objects of
 * the main connection, which leave() drops again. A failure, or the end of the class, goes through
 * out().
 */
#include "practice/classmate/classmate.h"

#include "base/delimited.h"
#include "net/xml.h"

using namespace Qt::StringLiterals;

namespace practice {

namespace {
// Serves both as the length told in the records and as the time after which showFilm() ends the
// film, so that the two agree.
constexpr auto filmLength = 60s; // of all that the practice classroom has
}

// The performer gets a function instead of a stream, so that it can ask the streaming connection
// for one whenever it publishes. It is declared after both connections and is thus destroyed
// before them.
Classmate::Classmate(Scheduler& scheduler, Network network)
    : m_scheduler(scheduler), m_network(std::move(network)),
      m_main(rtmp::makeConnection(scheduler, m_network.media)),
      m_streaming(rtmp::makeConnection(scheduler, m_network.media)),
      m_performer(scheduler, m_network.http, [this] { return m_streaming->stream(); })
{
    m_main->onCall = [this](const QString& method, const ValueList& arguments) {
        // Handled first, so that a listener to onCall already finds the new state in this object.
        const Value result = take(method, arguments);
        if (const auto report = onCall)
            report(method, arguments);
        return result;
    };
    m_streaming->onCall = [this](const QString& method, const ValueList& arguments) {
        return takeStreaming(method, arguments);
    };
    // Serves both connections: if either reports anything but Connected, out() closes the other
    // one too.
    const auto watch = [this](const rtmp::Status& status) {
        if (status.kind != rtmp::Status::Connected)
            out(status.application.toRecord().text(u"type", status.description));
    };
    m_main->onStatus = watch;
    m_streaming->onStatus = watch;
}

void Classmate::join(const QString& link, const QString& name)
{
    m_name = name;
    const QUrl url(link);
    // Scheme, host and port of the link stay, its path and query go, so the service is looked for
    // at the root of the same server.
    m_service = url.adjusted(QUrl::RemovePath | QUrl::RemoveQuery).toString() + "/RestService.ashx"_L1;
    m_resolving = m_network.http.send({.method = HttpRequest::Post,
                                       .url = QUrl(m_service + "?method=resolveurl"_L1),
                                       .form = {{u"cu"_s, link}, {u"rr"_s, u"1"_s}}},
                                      [this](const HttpReply& reply) { resolved(reply); });
}

void Classmate::resolved(const HttpReply& reply)
{
    // A failed request and a reply that isn't XML end the same way.
    const auto root = reply.ok() ? XmlNode::read(reply.body) : std::nullopt;
    if (!root) {
        out(u"The web service doesn't answer."_s);
        return;
    }
    // Without this entry the link was refused, and the message of the err element becomes the
    // reason.
    const XmlNode entry = root->child("resolveurl").child("rl").child("rc");
    if (!entry) {
        out(root->child("err").attribute("msg"));
        return;
    }
    // Starts empty, so that a second join() keeps no field of an earlier class.
    m_entry = Record();
    for (const XmlNode& field : entry.children())
        m_entry.set(field.name(), field.text());
    connect();
}

void Classmate::connect()
{
    const QString pool = m_entry.text(u"pn");
    const QString session = m_entry.text(u"sc");
    const QString staticId = m_entry.text(u"sd");
    const QString server = u"rtmp://%1:%2/"_s.arg(m_entry.text(u"ip")).arg(m_network.port);
    // An empty static id goes out as the number -1. The name given to join() wins over the one in
    // the entry, and Guest is the last resort.
    Record about{{u"sessionID"_s, session},
                 {u"userType"_s, m_entry.value(u"ut")},
                 {u"userStaticID"_s, staticId.isEmpty() ? Value(-1) : Value(staticId)},
                 {u"ip"_s, m_entry.value(u"ip")},
                 {u"poolName"_s, pool},
                 {u"userName"_s, m_name.isEmpty() ? m_entry.text(u"nm", u"Guest"_s) : m_name},
                 {u"OS"_s, u"Practice classmate"_s},
                 {u"groupName"_s, u"Group"_s},
                 {u"userAudioDevice"_s, u"Practice microphone"_s},
                 {u"userVideoDevice"_s, u"Practice camera"_s},
                 {u"userSettings"_s, u"allow"_s},
                 {u"reconnect"_s, !m_self.isEmpty()},
                 {u"userServerID"_s, m_self.text(u"userServerID", u"-1"_s)},
                 {u"streamSer"_s, u"0"_s}};
    // leave() keeps m_self, so whoever was in before names the former id here and has reconnect
    // set above.
    if (!m_self.isEmpty())
        about.set(u"userID", m_self.value(u"userID"));
    // The streaming server has to confirm anew. With the old confirmation and the old m_self,
    // isIn() would hold as soon as the main connection stands.
    m_isConfirmed = false;
    m_main->connect(server + pool + u'/' + session, {about});
    // The application on the streaming side has the pool's name with S for its first letter: pool
    // P12 gives S12.
    m_streaming->connect(server + u'S' + pool.mid(1) + u'/' + session, {Record{{u"OS"_s, about.value(u"OS")},
                                                                               {u"ip"_s, about.value(u"ip")},
                                                                               {u"poolName"_s, pool},
                                                                               {u"sessionID"_s, session},
                                                                               {u"streamSer"_s, u"1"_s}}});
}

Value Classmate::take(const QString& method, const ValueList& arguments)
{
    // Each branch checks the number of arguments before it reads them; a call with too few is
    // passed over and gets the empty answer.
    if (method == "LoadClientInfoFromServer"_L1 && !arguments.empty()) {
        m_self = arguments.front().toRecord().record(u"user");
        m_mayWrite = m_self.flag(u"userWriting");
        // Set before a camera can be offered, as appear() takes the look with it when it starts.
        m_performer.setLook(id());
        m_arrival = m_scheduler.now();
        // The third argument is the age of the session in milliseconds. If it is 60000 while the
        // scheduler's clock shows 90000, the session began at 30000, and sessionTime() goes on
        // from 60000.
        if (arguments.size() > 2)
            m_sessionBegin = m_scheduler.now() - std::chrono::milliseconds(qint64(arguments[2].toNumber()));
        tellIfIn();
    } else if (method == "UpdateAllTimers"_L1 && arguments.size() > 2) {
        m_sessionBegin = m_scheduler.now() - std::chrono::milliseconds(qint64(arguments[2].toNumber()));
    } else if (method == "SessionEnd"_L1) {
        // Has to go out first, since out() closes the connection.
        call(u"AutoSessionEnd"_s);
        out(u"The class is over."_s);
    } else if (method == "AllreadyLogedIn"_L1) {
        out(u"Signed in elsewhere."_s);
    } else if (method == "VideoAccessFromPresenter"_L1 && !arguments.empty()) {
        answerOffer(arguments.front().toRecord());
    } else if (method == "TransferUserControlUFS"_L1 && arguments.size() > 3) {
        takeControl(arguments.front().toRecord(), arguments[1].toText(), arguments[3].toText());
    } else if (method == "TakebackUserControlUFS"_L1 && !arguments.empty()) {
        giveBack(arguments.front().toRecord());
    } else if (method == "onBWCheck"_L1) {
        return 0;
    }
    return {};
}

// With Offers::Ignore neither call is made and the offer stays unanswered. Accepting only asks for
// the control; it is taken in takeControl(), when the server hands it over.
void Classmate::answerOffer(const Record& offer)
{
    if (offers == Offers::Refuse)
        call(u"AttendeeDeniedVideoControl"_s, {false, offer});
    else if (offers == Offers::Accept)
        call(u"TransferControl"_s, {offer, m_entry.value(u"sc")});
}

void Classmate::takeControl(const Record& control, const QString& type, const QString& streamBase)
{
    const auto confirm = [this](const Record& used) {
        call(u"TransferControlSuccessfully"_s, {used, false, QString(), QString()});
    };
    // Writing needs no stream, so it is taken whatever offers says, and confirmed at once.
    if (type == "writing"_L1) {
        m_mayWrite = true;
        confirm(control);
    } else if (offers == Offers::Accept) {
        Record used = control.copy();
        // The name is completed with what the streaming server calls itself: base cam7 and server
        // s1 give cam7_s1. ConnectedServerIP must have come before.
        used.set(u"streamName", streamBase + u'_' + m_streamingServer);
        // Confirmed only after the media server has taken the stream; a refused one is left
        // unconfirmed.
        m_performer.appear(used.text(u"streamName"), type == "video"_L1, [confirm, used](bool taken) {
            if (taken)
                confirm(used);
        });
    }
}

void Classmate::giveBack(const Record& control)
{
    // Any control but writing ends camera and microphone together.
    if (control.text(u"controlType") == "writing"_L1)
        m_mayWrite = false;
    else
        m_performer.disappear();
    call(u"TakebackControlsSuccessfully"_s, {control, QString()});
}

Value Classmate::takeStreaming(const QString& method, const ValueList& arguments)
{
    if (method == "ConnectedServerIP"_L1) {
        // A call without the name still counts as the confirmation.
        m_streamingServer = arguments.size() > 1 ? arguments[1].toText() : QString();
        m_isConfirmed = true;
        tellIfIn();
    }
    return 0;
}

void Classmate::tellIfIn()
{
    // Both connections lead here, and the first one finds isIn() still false. m_wasIn keeps a
    // repeated LoadClientInfoFromServer from announcing the join twice.
    if (!isIn() || m_wasIn)
        return;
    m_wasIn = true;
    call(u"BroadCastOnlineMessage"_s, {QString::number(id())});
    call(u"LoginIntoSession"_s, {id()});
    if (const auto report = onJoined)
        report();
}

void Classmate::say(const QString& words)
{
    QString text = words;
    // The ampersand must be first, or those of the other replacements would be escaped again and a
    // < would arrive as &amp;lt;.
    text.replace(u'&', "&amp;"_L1).replace(u'<', "&lt;"_L1).replace(u'>', "&gt;"_L1);
    // A raw mark in the words would split the field in the framed record. Its entity holds an
    // ampersand, so this too has to follow the escaping above.
    const QString markup = "<p><span>"_L1 + text.replace(delimited::mark, "&#178;"_L1) + "</span></p>"_L1;
    const QString record = delimited::frame({QString::number(id()), m_self.text(u"userName"), markup, u"-1"_s,
                                             u"sent from PDA"_s, u"0"_s, u"m"_s, QString(), QString()});
    call(u"ChatManager.vantel7_0.SendChat"_s, {record, u"m"_s});
}

void Classmate::shareScreen(QSize size)
{
    // Needed before the first writeShare(), which puts the size into the record.
    m_screenSize = size;
    const QString role = m_self.text(u"userType") == "p"_L1 ? u"p"_s : u"a"_s;
    // The session time makes each sharing a stream of its own: user 7 of type p in session abc
    // gives p7_abc_javaSS_65000 after 65 seconds.
    const QString name =
        u"%1%2_%3_javaSS_%4"_s.arg(role).arg(id()).arg(m_entry.text(u"sc")).arg(sessionTime().count());
    writeShare(u"On"_s, name); // announced, before there is anything to see
    // The performer marks itself as sharing before it answers, so the second record says j where
    // the first said jl.
    m_performer.shareScreen(name, size, [this, name](bool taken) {
        if (taken)
            writeShare(u"On"_s, name);
        else
            closeScreen(); // or all would wait for it
    });
}

void Classmate::closeScreen()
{
    m_performer.closeScreen();
    writeShare(u"Off"_s, {});
}

void Classmate::writeShare(const QString& status, const QString& streamName)
{
    // Opened on first use, and again after leave() has dropped it.
    if (!m_shares)
        m_shares = m_main->sharedObject(u"rec_AdobeSS"_s);
    const QString time = QString::number(sessionTime().count()), own = QString::number(id());
    // Off gives l, On gives jl until the stream is taken, and j from then on.
    const QString subState = status == "Off"_L1 ? u"l"_s : m_performer.isSharing() ? u"j"_s : u"jl"_s;
    // Id and time name the slot, so a later change stands beside the earlier ones instead of
    // replacing them.
    m_shares->set(own + u'_' + time,
                  delimited::frame({own, textOf(m_self.text(u"userName")), QString(), QString(), time, status,
                                    time, u"75"_s, u"70"_s, u"10"_s, u"300"_s, subState,
                                    QString::number(m_screenSize.width()),
                                    QString::number(m_screenSize.height()), streamName}));
}

QString Classmate::textOf(const QString& name) const
{
    // With the habit, Mia becomes "Mia x²": a raw mark inside a field, for trying how readers of
    // the record cope with it.
    return m_network.habits[Habit::marksInTexts] ? name + u" x\u00b2"_s : delimited::plain(name);
}

void Classmate::showFilm(const QString& title, const QString& address)
{
    m_films = m_main->sharedObject(u"rec_MediaList"_s);
    // Takes the place of a film that is still running, together with its timer.
    m_film.emplace(Film{title, address, m_scheduler.now(), {}});
    writeFilm(u"action"_s, u"launch"_s);
    // Progress is written at 5, 10 and so on up to 55 seconds; the tick at 60 is no longer below
    // filmLength, so it writes the end and stops the timer.
    m_film->progress = m_scheduler.every(5s, [this] {
        if (m_scheduler.now() - m_film->begin < filmLength)
            return writeFilm(u"progress"_s, u"launch"_s);
        writeFilm(u"action"_s, u"end"_s);
        m_film->progress.cancel();
    });
    m_films->set(u"cv"_s, address);
}

void Classmate::writeFilm(const QString& change, const QString& action)
{
    const bool isFromZero = m_network.habits[Habit::filmsTimedFromZero];
    // With the habit, time counts from this user's arrival. Who came ten minutes into the session
    // writes 60000 one minute later, and 660000 without it.
    const auto now = isFromZero ? m_scheduler.now() - m_arrival : sessionTime();
    const auto place = std::chrono::duration_cast<std::chrono::seconds>(m_scheduler.now() - m_film->begin);
    const QString time = QString::number(now.count());
    // Progress overwrites a single slot, while each action gets a slot of its own and stays
    // readable.
    m_films->set(change == "progress"_L1 ? change : u"ml_%1_%2"_s.arg(time).arg(m_scheduler.now().count()),
                 delimited::frame({QString::number(id()),
                                   u"mp"_s,
                                   m_film->address,
                                   m_film->address,
                                   u"wp"_s,
                                   action,
                                   u"none"_s,
                                   u"0.259~0.099"_s,
                                   u"0.48~0.8"_s,
                                   u"play"_s,
                                   u"0"_s,
                                   u"20"_s,
                                   u"N"_s,
                                   time,
                                   QString::number(place.count()),
                                   textOf(m_film->title),
                                   QString::number(filmLength.count()),
                                   u"mp4"_s,
                                   change,
                                   time}));
}

void Classmate::arrangeVideos(const QString& action, const QString& user)
{
    if (!m_arrangements)
        m_arrangements = m_main->sharedObject(u"rec_receivingFSO"_s);
    // Names must sort by age.
    const QString slot = u"%1"_s.arg(sessionTime().count(), 12, 10, QChar(u'0'));
    // Padded to twelve digits, 9000 sorts before 65000; as bare text it would come after it.
    m_arrangements->set(slot, delimited::frame({QString::number(id()), user, action}));
    // Whoever is large sends a larger picture.
    if (!m_sizes)
        m_sizes = m_main->sharedObject(u"videoSizeFSO"_s);
    // Every action but res is entered as add here.
    m_sizes->set(slot, delimited::frame({QString::number(id()), action == "res"_L1 ? u"res"_s : u"add"_s,
                                         user, m_self.text(u"groupID")}));
}

void Classmate::leave()
{
    m_wasIn = false;
    // A late reply would otherwise connect again after leaving.
    m_resolving.cancel();
    m_performer.disappear();
    m_performer.closeScreen();
    m_shares.reset();
    m_arrangements.reset();
    m_sizes.reset();
    // Goes before m_films, into which the film's timer writes.
    m_film.reset();
    m_films.reset();
    // Without the reports, which are for what happens to the user and not for what they do.
    for (const auto& connection : {m_main.get(), m_streaming.get()}) {
        // With the report in place, a status during close() would run through out() back into this
        // method. It is put back afterwards for the next join().
        const auto report = std::exchange(connection->onStatus, {});
        connection->close();
        connection->onStatus = report;
    }
}

void Classmate::out(const QString& reason)
{
    // Leaves first, so that the listener finds the connections closed and may join again.
    leave();
    if (const auto report = onOut)
        report(reason);
}

} // namespace practice

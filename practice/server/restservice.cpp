/*
 * Turns a method name and form fields into a small XML answer. answer() finds the handler in a
 * table, opens the outer elements and lets the handler write inside the method's own element. A
 * handler returns an error code, or an empty string when all is well; with a code, whatever it
 * wrote is dropped and failure() builds the reply instead. Handlers share the school with its
 * classes and accounts, and some change it by opening a class, holding it or enrolling somebody.
 * Attributes have to be written before any child element or text, because the stream writer takes
 * them only right after a start element.
 */
#include "practice/server/restservice.h"

#include "practice/habits/windows1252.h"

#include <QUrl>
#include <QUrlQuery>
#include <QXmlStreamWriter>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

const QString accountNumber = u"1001"_s;
const QString userCode = u"77"_s;
// Rows in one class list, so si=11 asks for the second page.
constexpr int pageSize = 10;

QString yes(bool on) { return on ? u"1"_s : u"0"_s; }

// The live state is looked at before the plan, so a permanent class that is running still gets the
// text for live ones.
QString timeLeft(const Lesson& lesson)
{
    if (lesson.state() == Lesson::State::Live)
        return u"The class is in progress"_s; // clients know a live class by this text
    if (lesson.plan().permanent)
        return {}; // whenever its presenter comes
    // Rounded up to whole minutes: 20 seconds before the start gives "1 min", and 89 and a half
    // minutes give 90, which is written as "1 h 30 min".
    const auto left = std::chrono::ceil<std::chrono::minutes>(-lesson.elapsed()).count();
    return left < 60 ? u"%1 min"_s.arg(left) : u"%1 h %2 min"_s.arg(left / 60).arg(left % 60);
}

} // namespace

WebReply RestService::answer(const QString& method, const Form& form)
{
    using Method = std::function<QString(RestService&, const Form&, QXmlStreamWriter&)>;
    // Built once, at the first request. std::function takes the member functions with the service
    // as first argument; the two class lists need lambdas because listClasses() has one parameter
    // more.
    static const QHash<QString, Method> methods{
        {u"authenticate"_s, &RestService::authenticate},
        {u"fblogin"_s, &RestService::signInSocially},
        {u"forgotpassword"_s, &RestService::sendPassword},
        {u"classlist"_s,
         [](auto& self, auto& fields, auto& xml) { return self.listClasses(fields, xml, false); }},
        {u"pastclasslist"_s,
         [](auto& self, auto& fields, auto& xml) { return self.listClasses(fields, xml, true); }},
        {u"flashvars"_s, &RestService::launch},
        {u"resolveurl"_s, &RestService::resolveLink},
        {u"recordingbucket"_s, &RestService::findRecording},
        {u"registerview"_s, &RestService::countView},
        {u"addattendee"_s, &RestService::addAttendee},
        {u"streamingip"_s, &RestService::findStreamingServer},
        {u"beginsession"_s, &RestService::beginClass},
        {u"endsession"_s, &RestService::endClass},
    };
    // An unknown name yields an empty function, which tests as false.
    const auto run = methods.value(method);
    if (!run)
        return {404, "text/plain", "No such method"};

    WebReply reply;
    // The writer puts its text straight into reply.body, so the document must be ended before
    // reply is replaced or handed on.
    QXmlStreamWriter xml(&reply.body);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    // This status covers the request as a whole. Handlers write another st on the method's element
    // for their own outcome, so "ok" outside and "false" inside can stand together.
    xml.writeAttribute(u"st"_s, u"ok"_s);
    // Past classes come under the name of the others; clients look for them there.
    xml.writeStartElement(method == "pastclasslist"_L1 ? u"classlist"_s : method);
    // The method's element is still open for attributes here, which is why a handler can begin
    // with st.
    const QString error = run(*this, form, xml);
    // Closes whatever is still open, so handlers needn't close the method's element.
    xml.writeEndDocument();
    if (!error.isEmpty())
        reply = failure(method, error);
    // Comes after the failure branch, so both kinds of answer are converted. The declaration
    // passed on names no encoding; the charset then stands in the content type alone.
    if (m_school.habits[Habit::lettersToldByHeader])
        return {reply.status, "text/xml; charset=windows-1252",
                inWindows1252(reply.body, "<?xml version=\"1.0\"?>")};
    return reply;
}

// With the habit on, the address has a line break and four spaces before it and after it, and a
// client has to trim them.
QString RestService::mediaServer() const
{
    const QString around = m_school.habits[Habit::serversOnTheirOwnLines] ? u"\n    "_s : QString();
    return around + m_addresses.media + around;
}

// Doesn't touch the reply's status: the failure is told by st="fail" and the code in msg, within
// the body.
WebReply RestService::failure(const QString& method, const QString& code)
{
    WebReply reply;
    QXmlStreamWriter xml(&reply.body);
    xml.writeStartDocument();
    xml.writeStartElement(u"r"_s);
    xml.writeAttribute(u"st"_s, u"fail"_s);
    // An empty element still takes the attribute that follows, and then ends by itself, so rl
    // below becomes its sibling and not its child.
    xml.writeEmptyElement(u"err"_s);
    xml.writeAttribute(u"msg"_s, code);
    // Tells a client that the link belongs to a class and not to a recording.
    if (method == "resolveurl"_L1 && code != "InValidURL"_L1) {
        xml.writeStartElement(u"rl"_s);
        xml.writeStartElement(u"rc"_s);
        xml.writeTextElement(u"sc"_s, u"1"_s);
        // None of the handlers here returns this code, so it comes in only through a direct call
        // of failure().
        if (code == "InValidDifferentAttendeeIDInSecureURL"_L1)
            xml.writeTextElement(u"aem"_s, u"ann@practice.example"_s); // whose link it is
    }
    // Also closes rc, rl and r, which are left open above.
    xml.writeEndDocument();
    return reply;
}

// Both ways of signing in answer through this, so they look alike to a client. The id in ud is
// what later requests send back in their own ud field to say who is asking.
void RestService::writeAccount(const Account& account, QXmlStreamWriter& xml) const
{
    xml.writeAttribute(u"st"_s, u"true"_s);
    xml.writeTextElement(u"ud"_s, account.id);
    xml.writeTextElement(u"fn"_s, account.firstName);
    xml.writeTextElement(u"ln"_s, account.lastName);
    xml.writeTextElement(u"ot"_s, u"0"_s);
}

QString RestService::authenticate(const Form& form, QXmlStreamWriter& xml)
{
    const Account* const account = m_school.signIn(form.value(u"un"_s), form.value(u"pd"_s));
    if (!account)
        return u"InvalidLogin"_s;
    writeAccount(*account, xml);
    return {};
}

// The profile comes as "name,value|" groups. Its token is proof enough when this side gave it out.
QString RestService::signInSocially(const Form& form, QXmlStreamWriter& xml)
{
    // With "id,5|accessToken,abc" the second group counts and "abc" is looked up. Everything after
    // the first comma is the token, so one that has commas itself stays whole. Groups with another
    // name are passed over, even if their value belongs to somebody.
    for (const QString& field : form.value(u"fi"_s).split(u'|')) {
        const Account* const account = m_network.owner(field.section(u',', 1));
        if (!field.startsWith("accessToken,"_L1) || !account)
            continue;
        writeAccount(*account, xml);
        return {};
    }
    return u"InvalidLogin"_s;
}

// Only tells whether the login is known. An unknown one is an ordinary answer with st="false" and
// not an error code.
QString RestService::sendPassword(const Form& form, QXmlStreamWriter& xml)
{
    xml.writeAttribute(u"st"_s, m_school.hasLogin(form.value(u"un"_s)) ? u"true"_s : u"false"_s);
    return {};
}

QString RestService::listClasses(const Form& form, QXmlStreamWriter& xml, bool past)
{
    std::vector<const Lesson*> found;
    // All matches are collected before any is written, since the total goes into an attribute
    // ahead of the rows. Whatever is neither waiting nor live counts as past, so cancelled classes
    // and those not held are listed there too.
    for (const auto& lesson : m_school.lessons()) {
        const bool isPast =
            lesson->state() != Lesson::State::Waiting && lesson->state() != Lesson::State::Live;
        if (isPast == past)
            found.push_back(lesson.get());
    }
    xml.writeAttribute(u"st"_s, found.empty() ? u"false"_s : u"true"_s);
    xml.writeStartElement(u"rl"_s);
    // The total over all pages, not the number of rows that follow.
    xml.writeAttribute(u"tr"_s, QString::number(found.size()));
    const Account* const account = m_school.account(form.value(u"ud"_s));
    // si counts from 1; a missing, unreadable or negative one becomes 1. With 23 classes and
    // si=21, first is 20 and rows 20 to 22 are written. A start beyond the end gives no rows, but
    // still the total.
    const size_t first = size_t(std::max(1, form.value(u"si"_s).toInt())) - 1;
    for (size_t i = first; i < std::min(found.size(), first + pageSize); ++i)
        writeRow(*found[i], account, xml);
    xml.writeEndElement();
    return {};
}

void RestService::writeRow(const Lesson& lesson, const Account* account, QXmlStreamWriter& xml) const
{
    const auto& plan = lesson.plan();
    // Without an account the asker is treated as a stranger: not presenting, not registered, and
    // given the attendee link.
    const bool presents = account && m_school.isPresenter(*account, lesson);
    // Presenters count as registered without being enrolled, so ia can be 2 while rg, which counts
    // enrolled accounts, is 0.
    const bool isRegistered = presents || (account && m_school.isRegistered(*account, lesson));
    const auto minutes = std::chrono::duration_cast<std::chrono::minutes>(lesson.length()).count();
    // Elements come out in the order of this array. The presenter's link goes only to the
    // presenter of the class; everybody else gets the attendee link in cu. The name is
    // percent-encoded for the picture's address, so "Ann Lee" becomes "/presenters/Ann%20Lee.png".
    const std::pair<QString, QString> fields[] = {
        {u"tl"_s, plan.title},
        {u"sc"_s, plan.code},
        {u"isp"_s, yes(presents)},
        {u"std"_s, plan.start.toString(u"d MMM yyyy, hh:mm"_s)},
        {u"du"_s, QString::number(minutes)},
        {u"trm"_s, timeLeft(lesson)},
        {u"pb"_s, plan.presenter},
        {u"ty"_s, u"1"_s},
        {u"isr"_s, plan.permanent ? u"2"_s : u"0"_s},
        {u"nct"_s, {}},
        {u"pr"_s, u"Free"_s},
        {u"rg"_s, QString::number(m_school.registrations(lesson))},
        {u"ia"_s, isRegistered ? u"2"_s : u"1"_s},
        {u"cu"_s, m_addresses.web +
                      m_school.path(lesson, presents ? School::Link::Presenter : School::Link::Attendee)},
        {u"pi"_s, m_addresses.web + "/presenters/"_L1 +
                      QString::fromLatin1(QUrl::toPercentEncoding(plan.presenter)) + ".png"_L1},
        {u"recst"_s, QString::number(plan.recording)},
    };
    xml.writeStartElement(u"rc"_s);
    for (const auto& [name, value] : fields)
        xml.writeTextElement(name, value);
    xml.writeEndElement();
}

// What keeps somebody out of a class, as an error code.
QString RestService::obstacle(Lesson& lesson, bool forPresenter) const
{
    // Has to come before the switch: the state judged below is the one that open() leaves behind.
    // Asking on behalf of a presenter can therefore change the class, although this method is
    // const.
    if (forPresenter)
        lesson.open();
    switch (lesson.state()) {
    case Lesson::State::Over:
        return u"InValidClassOver"_s;
    case Lesson::State::NotHeld:
        return u"InValidClassExpired"_s;
    case Lesson::State::Cancelled:
        return u"InValidClassCancelled"_s;
    case Lesson::State::Waiting:
        // A permanent class has no start to wait for, so attendees are turned away until it is
        // live. Other waiting classes let people in early, if there are seats.
        if (lesson.plan().permanent)
            return u"PermaUrl"_s;
        break;
    case Lesson::State::Live:
        break;
    }
    // Seats are counted for attendees only; a presenter gets into a full class.
    return !forPresenter && lesson.isFull() ? u"InValidTavNoAttendeeSeats"_s : QString();
}

QString RestService::resolveLink(const Form& form, QXmlStreamWriter& xml)
{
    // Only the path decides which class is meant; the host is ignored. "/class/ab12?name=Jo%20Fox"
    // is looked up as "/class/ab12", and "Jo Fox" becomes the guest's name. Blanks and line breaks
    // around the link are cut off first.
    const QUrl url(form.value(u"cu"_s).trimmed());
    const auto invitation = m_school.invitation(url.path());
    if (!invitation)
        return u"InValidURL"_s;
    // Recording links skip obstacle(), as a class that is over must still lead to its recording.
    if (invitation->link == School::Link::Recording) {
        writeRecording(*invitation->lesson, xml);
        return {};
    }
    // Here the link decides the role, whereas launch() decides it by the account.
    const bool presents = invitation->link == School::Link::Presenter;
    if (const QString code = obstacle(*invitation->lesson, presents); !code.isEmpty())
        return code;
    // The guest's name is used only for an attendee without an account.
    writeEntry(*invitation->lesson, presents, m_school.account(form.value(u"ud"_s)),
               QUrlQuery(url).queryItemValue(u"name"_s, QUrl::FullyDecoded), xml);
    return {};
}

void RestService::writeRecording(const Lesson& lesson, QXmlStreamWriter& xml) const
{
    // Looking up a state without an entry gives an empty text, so a new state in Lesson needs its
    // line here.
    static const QMap<Lesson::State, QString> states{{Lesson::State::Waiting, u"0"_s},
                                                     {Lesson::State::Live, u"0"_s},
                                                     {Lesson::State::Over, u"2"_s},
                                                     {Lesson::State::NotHeld, u"3"_s},
                                                     {Lesson::State::Cancelled, u"4"_s}};
    xml.writeAttribute(u"st"_s, u"true"_s);
    xml.writeStartElement(u"rl"_s);
    // Marks a recording; writeEntry() puts "f" in the same place for a class to enter.
    xml.writeAttribute(u"ir"_s, u"t"_s);
    xml.writeAttribute(u"cs"_s, states[lesson.state()]);
    xml.writeAttribute(u"rs"_s, QString::number(lesson.plan().recording));
    const QString around = m_school.habits[Habit::addressesOnTheirOwnLines] ? u"\n    "_s : QString();
    xml.writeTextElement(u"sc"_s, around + lesson.plan().code + around);
    xml.writeEndElement();
}

QString RestService::findRecording(const Form& form, QXmlStreamWriter& xml)
{
    // An empty location means that there is no recording to point to.
    const QString location = m_past.location(form.value(u"sc"_s));
    if (location.isEmpty())
        return u"InValidURL"_s;
    xml.writeAttribute(u"st"_s, u"true"_s);
    xml.writeCharacters(location);
    return {};
}

QString RestService::countView(const Form& form, QXmlStreamWriter& xml)
{
    xml.writeAttribute(u"st"_s, u"true"_s);
    // A code without a counter gets one at 0, so the first view answers 1 and the next 2. The
    // counts live in this object and start over with it.
    xml.writeTextElement(u"vw"_s, QString::number(++m_views[form.value(u"sc"_s)]));
    return {};
}

QString RestService::launch(const Form& form, QXmlStreamWriter& xml)
{
    Lesson* const lesson = m_school.lesson(form.value(u"sc"_s));
    if (!lesson)
        return u"InValidURL"_s;
    const Account* const account = m_school.account(form.value(u"ud"_s));
    // Must be known before obstacle() is asked, because for its presenter that call opens the
    // class.
    const bool presents = account && m_school.isPresenter(*account, *lesson);
    if (const QString code = obstacle(*lesson, presents); !code.isEmpty())
        return code;
    // There is no guest name in this request, so without an account the name stays empty.
    writeEntry(*lesson, presents, account, {}, xml);
    return {};
}

void RestService::writeEntry(const Lesson& lesson, bool asPresenter, const Account* account,
                             const QString& guestName, QXmlStreamWriter& xml) const
{
    const auto& plan = lesson.plan();
    // A presenter enters with the id kept for the class, even when no account came with the
    // request, as happens with a presenter link. Attendees get the id of their account, and guests
    // an empty one.
    const QString staticId = asPresenter ? m_school.presenterId(lesson)
                             : account   ? account->staticId
                                         : QString();
    const QString name = asPresenter ? plan.presenter : account ? account->name() : guestName;
    const std::pair<QString, QString> fields[] = {
        {u"sc"_s, plan.code},     {u"tl"_s, plan.title}, {u"ut"_s, asPresenter ? u"p"_s : u"a"_s},
        {u"ip"_s, mediaServer()}, {u"p2p"_s, u"0"_s},    {u"pn"_s, u"CPool1"_s},
        {u"a"_s, accountNumber},  {u"uc"_s, userCode},   {u"sd"_s, staticId},
        {u"ci"_s, u"1"_s},        {u"ln"_s, u"1"_s},     {u"s"_s, u"1"_s},
        {u"u"_s, u"0"_s},         {u"ac"_s, userCode},   {u"nm"_s, name},
        {u"ia"_s, u"1"_s},        {u"t"_s, u"0"_s},      {u"ssl"_s, u"0"_s},
        {u"ot"_s, u"0"_s},        {u"tel"_s, {}},        {u"prm"_s, yes(plan.permanent)},
    };
    xml.writeAttribute(u"st"_s, u"true"_s);
    xml.writeStartElement(u"rl"_s);
    xml.writeAttribute(u"ir"_s, u"f"_s);
    xml.writeStartElement(u"rc"_s);
    xml.writeAttribute(u"ad"_s, u"0"_s);
    xml.writeAttribute(u"ra"_s, u"n"_s); // a name is enough to enter
    for (const auto& [field, value] : fields)
        xml.writeTextElement(field, value);
    xml.writeEndElement();
    xml.writeEndElement();
}

QString RestService::addAttendee(const Form& form, QXmlStreamWriter& xml)
{
    const Lesson* const lesson = m_school.lesson(form.value(u"sc"_s));
    if (!lesson)
        return u"InValidURL"_s;
    // Without a known account nobody is enrolled, yet the answer is still "true". Repeating the
    // request doesn't register an account twice.
    if (const Account* const account = m_school.account(form.value(u"ud"_s)))
        m_school.enrol(*account, *lesson);
    xml.writeAttribute(u"st"_s, u"true"_s);
    return {};
}

QString RestService::findStreamingServer(const Form& form, QXmlStreamWriter& xml)
{
    if (!m_school.lesson(form.value(u"sc"_s)))
        return u"InValidURL"_s;
    xml.writeAttribute(u"st"_s, u"true"_s);
    xml.writeStartElement(u"sip"_s);
    // With the habit on, the sip element is still there but empty. Otherwise the address stands in
    // it twice, as attribute and as text.
    if (!m_school.habits[Habit::streamsWithoutServer]) {
        xml.writeAttribute(u"dip"_s, mediaServer());
        xml.writeCharacters(mediaServer());
    }
    xml.writeEndElement();
    return {};
}

QString RestService::beginClass(const Form& form, QXmlStreamWriter& xml)
{
    Lesson* const lesson = m_school.lesson(form.value(u"sc"_s));
    if (!lesson)
        return u"InValidURL"_s;
    // The answer "true" means that the class was found and hold() was called; the state that
    // results isn't looked at.
    lesson->hold();
    xml.writeAttribute(u"st"_s, u"true"_s);
    return {};
}

// Everybody in a class knows its code, so this only confirms what the presenter told the media server.
QString RestService::endClass(const Form& form, QXmlStreamWriter& xml)
{
    // An unknown code isn't an error here but gives "false", just like a class that isn't over
    // yet.
    const Lesson* const lesson = m_school.lesson(form.value(u"sc"_s));
    xml.writeAttribute(u"st"_s, lesson && lesson->state() == Lesson::State::Over ? u"true"_s : u"false"_s);
    return {};
}

} // namespace practice

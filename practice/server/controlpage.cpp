/*
 * Turns a posted web form into one call on the practice room. direct() finds the verb in a table
 * from the last part of the path, tests the form against the verb's field list, switches class if
 * asked, and only then runs the verb. The checks on users, files, habits and walls come before the
 * run because the table's functions return nothing and so cannot report a refusal themselves. A
 * new control needs just a new table entry, plus a check in direct() if its values can be wrong.
 */
#include "practice/server/controlpage.h"

#include "practice/server/practiceroom.h"

#include <QMap>

using namespace Qt::StringLiterals;

namespace practice {

namespace {

using Form = QHash<QString, QString>;

// The functions are plain pointers, so the lambdas in the table cannot capture anything; what they
// need has to come from the room or the form.
struct Verb
{
    // The string serves twice: it is printed as help, and direct() splits it at the spaces to
    // learn which fields are required. Each word must therefore be spelled exactly like the form
    // key.
    const char* fields; // those in brackets may be left out
    void (*run)(PracticeRoom&, const Form&);
};

WebReply refusal(int status, const QString& reason) { return {status, "text/plain", reason.toUtf8() + '\n'}; }

// Built on first use. QMap keeps its keys sorted, so the help text lists the verbs alphabetically,
// whatever their order here. The forms are const, so form[...] yields an empty string for an
// absent field and adds nothing.
const QMap<QString, Verb>& verbs()
{
    static const QMap<QString, Verb> all{
        {u"refuse"_s, {"code", [](auto& to, auto& form) { to.refuseNext(form[u"code"_s]); }}},
        {u"fail"_s,
         {"method code", [](auto& to, auto& form) { to.failNext(form[u"method"_s], form[u"code"_s]); }}},
        {u"break"_s,
         {"path status [body]",
          [](auto& to, auto& form) {
              to.breakNext(form[u"path"_s], form[u"status"_s].toInt(), form[u"body"_s].toUtf8());
          }}},
        {u"refuseStreaming"_s, {"", [](auto& to, auto&) { to.refuseStreamingNext(); }}},
        {u"redirect"_s, {"address", [](auto& to, auto& form) { to.redirectNext(form[u"address"_s]); }}},
        {u"takeaway"_s,
         {"server [on]",
          [](auto& to, auto& form) {
              // Whatever is not "main" counts as the streaming server, misspellings included.
              const bool isMain = form[u"server"_s] == "main"_L1;
              // An absent "on" reads as an empty string, which differs from "0", so leaving it out
              // means on. The other verbs with "[on]" follow the same rule.
              to.takeAway(isMain ? PracticeRoom::Server::Main : PracticeRoom::Server::Streaming,
                          form[u"on"_s] != "0"_L1);
          }}},
        {u"silence"_s, {"[on]", [](auto& to, auto& form) { to.setSilent(form[u"on"_s] != "0"_L1); }}},
        {u"configure"_s,
         {"setting value", [](auto& to, auto& form) { to.configure(form[u"setting"_s], form[u"value"_s]); }}},
        {u"drop"_s, {"user", [](auto& to, auto& form) { to.dropConnections(form[u"user"_s]); }}},
        {u"vanish"_s, {"user", [](auto& to, auto& form) { to.vanish(form[u"user"_s]); }}},
        {u"end"_s, {"", [](auto& to, auto&) { to.endClass(); }}},
        {u"tab"_s,
         {"label [type] [path]",
          [](auto& to, auto& form) {
              // The defaults apply only if the field is absent; a field sent empty is passed on
              // empty.
              to.addTab(form[u"label"_s], form.value(u"type"_s, u"wb"_s),
                        form.value(u"path"_s, Tabs::pending));
          }}},
        {u"open"_s, {"file", [](auto& to, auto& form) { to.openFile(form[u"file"_s]); }}},
        {u"completetab"_s,
         {"tab path", [](auto& to, auto& form) { to.completeTab(form[u"tab"_s].toInt(), form[u"path"_s]); }}},
        {u"block"_s,
         {"user [on]", [](auto& to, auto& form) { to.block(form[u"user"_s], form[u"on"_s] != "0"_L1); }}},
        {u"secondlogin"_s, {"user", [](auto& to, auto& form) { to.secondLogin(form[u"user"_s]); }}},
        {u"grant"_s,
         {"user control", [](auto& to, auto& form) { to.grant(form[u"user"_s], form[u"control"_s]); }}},
        {u"rename"_s,
         {"user name", [](auto& to, auto& form) { to.rename(form[u"user"_s], form[u"name"_s]); }}},
        {u"group"_s,
         {"user id name [lead]",
          [](auto& to, auto& form) {
              // Unlike "on", this one is off unless it is exactly "1".
              to.setGroup(form[u"user"_s], form[u"id"_s], form[u"name"_s], form[u"lead"_s] == "1"_L1);
          }}},
        {u"lose"_s,
         {"name [on]", [](auto& to, auto& form) { to.lose(form[u"name"_s], form[u"on"_s] != "0"_L1); }}},
        {u"closerecorded"_s,
         {"[on]", [](auto& to, auto& form) { to.closeRecorded(form[u"on"_s] != "0"_L1); }}},
        {u"habit"_s,
         {"name [on]",
          [](auto& to, auto& form) {
              const bool on = form[u"on"_s] != "0"_L1;
              // A name that is no habit means all of them. direct() lets only "all" through to
              // that branch.
              if (const auto habit = Habits::named(form[u"name"_s]))
                  to.school().habits.take(*habit, on);
              else
                  to.school().habits.takeAll(on);
          }}},
        {u"wall"_s,
         {"name", [](auto& to,
                     auto& form) { to.school().wall = named<Wall>(form[u"name"_s]).value_or(Wall::none); }}},
        {u"idleout"_s, {"", [](auto& to, auto&) { to.idleOut(); }}},
        {u"numberprivate"_s,
         {"[on]", [](auto& to, auto& form) { to.numberPrivateMessages(form[u"on"_s] != "0"_L1); }}},
        {u"recording"_s, {"user", [](auto& to, auto& form) { to.announceRecording(form[u"user"_s]); }}},
        {u"poll"_s,
         {"user id [account] [code]",
          [](auto& to, auto& form) {
              // toInt() gives 0 for an id that is not a number.
              to.publishPoll(form[u"user"_s], {form[u"id"_s].toInt(), form[u"account"_s], form[u"code"_s]});
          }}},
        {u"closepoll"_s, {"", [](auto& to, auto&) { to.closePoll(); }}},
        {u"shareresults"_s, {"[on]", [](auto& to, auto& form) { to.shareResults(form[u"on"_s] != "0"_L1); }}},
    };
    return all;
}

} // namespace

WebReply direct(PracticeRoom& room, const WebRequest& request)
{
    // "/control/drop" splits into "", "control" and "drop", and section 2 onwards is "drop". A
    // longer path keeps its slash, as in "drop/x", and so matches no verb.
    const auto verb = verbs().constFind(request.path.section(u'/', 2));
    if (!request.isPost || verb == verbs().cend()) {
        QString list = u"POST one of these, with its fields:"_s;
        for (auto each = verbs().cbegin(); each != verbs().cend(); ++each)
            list += u"\n  %1 %2"_s.arg(each.key(), QLatin1String(each->fields));
        return refusal(404, list);
    }
    // For "path status [body]" this demands path and status. Only presence counts: an empty value
    // passes.
    for (const QString& field : QString::fromLatin1(verb->fields).split(u' ', Qt::SkipEmptyParts)) {
        if (!field.startsWith(u'[') && !request.form.contains(field))
            return refusal(400, u"%1 needs the field \"%2\""_s.arg(verb.key(), field));
    }
    // The class is switched first, so that the lookup of the user and the verb itself meet the
    // chosen class. The switch has already happened if a later check refuses.
    if (const auto code = request.form.constFind(u"sc"_s); code != request.form.cend()) {
        Lesson* const lesson = room.school().lesson(*code);
        if (!lesson)
            return refusal(404, u"No such class"_s);
        room.use(*lesson);
    }
    // This looks at the form, not at the verb, so a stray "user" field is checked even where the
    // verb does not use it. The same holds for "file" below.
    if (const auto user = request.form.constFind(u"user"_s);
        user != request.form.cend() && !room.findOnline(*user))
        return refusal(404, u"Nobody in the class is called \"%1\""_s.arg(*user));
    if (const auto file = request.form.constFind(u"file"_s);
        file != request.form.cend() && !Library::findDocument(*file))
        return refusal(404, u"The library has no document called \"%1\""_s.arg(*file));
    // The name is read for every verb but judged for these two only; elsewhere, as in "rename", it
    // is free text.
    if (const QString name = request.form.value(u"name"_s);
        verb.key() == "habit"_L1 && name != "all"_L1 && !Habits::named(name))
        return refusal(404, u"There is no habit \"%1\""_s.arg(name));
    else if (verb.key() == "wall"_L1 && !named<Wall>(name))
        return refusal(404, u"There is no wall \"%1\""_s.arg(name));
    verb->run(room, request.form);
    return {.type = "text/plain", .body = "done\n"};
}

} // namespace practice

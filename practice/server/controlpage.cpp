#include "practice/server/controlpage.h"

#include "practice/server/practiceroom.h"

using namespace Qt::StringLiterals;

namespace practice {

WebReply direct(PracticeRoom& room, const WebRequest& request)
{
    using Form = QHash<QString, QString>;
    static const QHash<QString, void (*)(PracticeRoom&, const Form&)> verbs{
        {u"refuse"_s, [](auto& to, auto& form) { to.refuseNext(form[u"code"_s]); }},
        {u"fail"_s, [](auto& to, auto& form) { to.failNext(form[u"method"_s], form[u"code"_s]); }},
        {u"break"_s,
         [](auto& to, auto& form) {
             to.breakNext(form[u"path"_s], form[u"status"_s].toInt(), form[u"body"_s].toUtf8());
         }},
        {u"redirect"_s, [](auto& to, auto& form) { to.redirectNext(form[u"address"_s]); }},
        {u"silence"_s, [](auto& to, auto& form) { to.setSilent(form[u"on"_s] != "0"_L1); }},
        {u"configure"_s, [](auto& to, auto& form) { to.configure(form[u"setting"_s], form[u"value"_s]); }},
        {u"drop"_s, [](auto& to, auto& form) { to.dropConnections(form[u"user"_s]); }},
        {u"end"_s, [](auto& to, auto&) { to.endClass(); }},
        {u"tab"_s,
         [](auto& to, auto& form) {
             to.addTab(form[u"label"_s], form.value(u"type"_s, u"wb"_s),
                       form.value(u"path"_s, Tabs::pending));
         }},
        {u"completetab"_s,
         [](auto& to, auto& form) { to.completeTab(form[u"tab"_s].toInt(), form[u"path"_s]); }},
        {u"block"_s, [](auto& to, auto& form) { to.block(form[u"user"_s], form[u"on"_s] != "0"_L1); }},
        {u"secondlogin"_s, [](auto& to, auto& form) { to.secondLogin(form[u"user"_s]); }},
        {u"grant"_s, [](auto& to, auto& form) { to.grant(form[u"user"_s], form[u"control"_s]); }},
        {u"rename"_s, [](auto& to, auto& form) { to.rename(form[u"user"_s], form[u"name"_s]); }},
        {u"group"_s,
         [](auto& to, auto& form) { to.setGroup(form[u"user"_s], form[u"id"_s], form[u"name"_s]); }},
        {u"recording"_s, [](auto& to, auto& form) { to.announceRecording(form[u"user"_s]); }},
        {u"poll"_s,
         [](auto& to, auto& form) {
             to.publishPoll(form[u"user"_s], {form[u"id"_s].toInt(), form[u"account"_s], form[u"code"_s]});
         }},
        {u"closepoll"_s, [](auto& to, auto&) { to.closePoll(); }},
        {u"shareresults"_s, [](auto& to, auto& form) { to.shareResults(form[u"on"_s] != "0"_L1); }},
    };
    const auto verb = verbs.value(request.path.section(u'/', 2));
    if (!request.isPost || !verb)
        return {404, "text/plain", "POST one of: " + QStringList(verbs.keys()).join(u' ').toUtf8()};
    if (const auto code = request.form.constFind(u"sc"_s); code != request.form.cend()) {
        Lesson* const lesson = room.school().lesson(*code);
        if (!lesson)
            return {404, "text/plain", "No such class"};
        room.use(*lesson);
    }
    verb(room, request.form);
    return {.type = "text/plain", .body = "done\n"};
}

} // namespace practice

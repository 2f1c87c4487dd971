#include "entry/linkanswer.h"

#include "shell/serviceutility.h"

using namespace Qt::StringLiterals;

namespace {

LinkAnswer refusal(const QString& code)
{
    static constexpr struct
    {
        const char16_t* code;
        const char* notice;
        const char* message;
    } rows[] = {
        {u"InValidURL", "Invalid class link.", "DVInvalidClsLnk"},
        {u"InValidTavNoAttendeeSeats", "No seats are available for this class.", "DVNoSeats"},
        {u"InValidClassOver", "The class is over.", "DVClsOverMsg"},
        {u"InValidClassExpired", "The class was not held.", "DVClsNotHeld"},
        {u"InValidClassCancelled", "The class has been cancelled.", "DVClsCancelled"},
    };
    if (code == u"PermaUrl")
        return {LinkAnswer::NotYet};
    LinkAnswer answer{.kind = LinkAnswer::Refused, .code = code};
    for (const auto& row : rows) {
        if (code == QStringView(row.code)) {
            answer.notice = row.notice;
            answer.message = row.message;
        }
    }
    return answer;
}

// A class that is over, or will be: its link leads to what was recorded of it.
LinkAnswer recording(const XmlNode& list)
{
    const QString held = list.attribute("cs"), recorded = list.attribute("rs");
    if (held == u"2" && recorded == u"2")
        return {LinkAnswer::Recording, list};
    const auto without = [](const char* notice, const char* message) {
        return LinkAnswer{.kind = LinkAnswer::Refused, .notice = notice, .message = message};
    };
    if (held == u"0")
        return without("There is still time for this class to start.", "DVTimeToStart");
    if (held == u"2" && recorded == u"0")
        return without("Class not recorded by presenter.", "DVNoRec");
    if (held == u"2" && recorded == u"1")
        return without("Recording is in progress.", "DVRecInPorgress");
    if (held == u"3")
        return without("Recording is unavailable as the class was not held.", "DVRecNotClassUnheld");
    if (held == u"4")
        return without("Recording is unavailable as the class was cancelled.", "DVRecNotClsCancel");
    return without("Recording not available.", "DVRecNotAvailable");
}

} // namespace

LinkAnswer LinkAnswer::read(const XmlNode& root)
{
    const auto status = reply::status(root);
    if (status == reply::Status::Fail)
        return refusal(reply::errorCode(root));
    const XmlNode list = root.child("resolveurl").child("rl");
    if (status != reply::Status::Ok || !list)
        return {};
    if (reply::method(root, "resolveurl") && list.attribute("ir").compare(u"t", Qt::CaseInsensitive) == 0)
        return recording(list);
    const XmlNode description = list.child("rc");
    return description ? LinkAnswer{Class, description} : LinkAnswer{};
}

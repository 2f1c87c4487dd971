#include "people/polls/pollpaper.h"

using namespace Qt::StringLiterals;

namespace people {

namespace {

// Who writes a poll puts these marks around each text, and some services hand them on as they are.
QString unmarked(const QString& text)
{
    constexpr QLatin1String begin("<![CDATA["), end("]]>");
    const bool isMarked = text.startsWith(begin) && text.endsWith(end);
    return isMarked ? text.sliced(begin.size()).chopped(end.size()) : text;
}

} // namespace

std::optional<PollPaper> PollPaper::read(const XmlNode& reply, Stat stat)
{
    const QString said = reply.attribute("stat");
    const bool isGood = stat == MustBeOk ? said == "ok"_L1 : said != "fail"_L1;
    const XmlNode poll = reply.child("getpoll").child("poll");
    if (!isGood || !poll)
        return {};
    PollPaper paper{unmarked(poll.child("Q").text()), {}};
    for (const XmlNode& option : poll.children("O"))
        paper.options.append(unmarked(option.text()));
    return paper;
}

} // namespace people

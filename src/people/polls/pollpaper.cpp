#include "people/polls/pollpaper.h"

#include "base/writing.h"
#include "text/flow.h"

#include <QXmlStreamWriter>

using namespace Qt::StringLiterals;

namespace people {

namespace {

// These marks stand around each text of a new poll, as text. Some services hand them on as they are.
constexpr QLatin1String begin("<![CDATA["), end("]]>");

QString unmarked(const QString& text)
{
    const bool isMarked = text.startsWith(begin) && text.endsWith(end);
    return isMarked ? text.sliced(begin.size()).chopped(end.size()) : text;
}

// Whoever can ask a class could stop everybody in it by texts that take long to lay out.
QStringList shortened(const QStringList& texts)
{
    constexpr qsizetype most = 100, longest = 3000; // of all together
    text::Flow flow;
    for (const QString& text : texts.first(std::min(texts.size(), most)))
        flow.paragraphs.push_back({{text, {}, {}, {}}});
    text::cutAfter(flow, longest);
    QStringList result;
    for (const text::Paragraph& paragraph : flow.paragraphs)
        result.append(withoutPiles(paragraph.front().text));
    return result;
}

} // namespace

std::optional<PollPaper> PollPaper::read(const XmlNode& reply, Stat stat)
{
    const QString said = reply.attribute("stat");
    const bool isGood = stat == MustBeOk ? said == "ok"_L1 : said != "fail"_L1;
    const XmlNode poll = reply.child("getpoll").child("poll");
    if (!isGood || !poll)
        return {};
    QStringList options;
    for (const XmlNode& option : poll.children("O"))
        options.append(unmarked(option.text()));
    if (options.isEmpty())
        return {}; // nobody could answer it, and the class would wait behind it
    return PollPaper{shortened({unmarked(poll.child("Q").text())}).front(), shortened(options)};
}

QString PollPaper::document(const QString& account) const
{
    QString text;
    QXmlStreamWriter xml(&text);
    xml.writeStartElement(u"poll"_s);
    xml.writeAttribute(u"language"_s, u"en_US"_s);
    xml.writeTextElement(u"Q"_s, begin + question + end);
    xml.writeTextElement(u"A"_s, account);
    for (int i = 0; i < options.size(); ++i) {
        xml.writeStartElement(u"O"_s);
        xml.writeAttribute(u"n"_s, QString::number(i + 1));
        xml.writeCharacters(begin + options[i] + end);
        xml.writeEndElement();
    }
    xml.writeEndElement();
    return text;
}

} // namespace people

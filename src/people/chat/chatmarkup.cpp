#include "people/chat/chatmarkup.h"

#include <array>

using namespace Qt::StringLiterals;

namespace people {

namespace {

// "smiley/s1" and so on, as other kinds of client name their pictures.
constexpr std::array<QStringView, 16> smileys{u";)", u":)",        u":D",          u":p",   u":o", u":?",
                                              u":(", u":|",        u":s",          u":B",   u":x", u":[",
                                              u"★",  u"Thumbs Up", u"Thumbs down", u"Claps"};
constexpr auto smileyCode = "smiley/s"_L1;

// What markup gives a meaning, and the mark that would break the record. The ampersand first, for writing.
constexpr std::pair<char16_t, QLatin1String> entities[] = {
    {u'&', "&amp;"_L1}, {u'<', "&lt;"_L1}, {u'>', "&gt;"_L1}, {u'²', "&#178;"_L1}};

struct Smiley
{
    QStringView text; // empty when there is none
    qsizetype end = 0;
};

// Of the code that stands at this place.
Smiley smileyAt(QStringView text, qsizetype at)
{
    qsizetype end = at + smileyCode.size();
    size_t number = 0;
    while (end < text.size() && text[end].isDigit() && number < 10)
        number = number * 10 + size_t(text[end++].digitValue());
    return number >= 1 && number <= smileys.size() ? Smiley{smileys[number - 1], end} : Smiley{{}, end};
}

// Goes through the markup once: what an entity stands for is never read again.
class Reader
{
public:
    explicit Reader(QStringView markup)
        : m_markup(markup), m_lastTagEnd(markup.lastIndexOf(u'>')), m_lastLinkEnd(markup.lastIndexOf(linkEnd))
    {}

    QString read()
    {
        while (m_at < m_markup.size()) {
            qsizetype tag = m_markup.indexOf(u'<', m_at);
            if (tag < 0 || tag > m_lastTagEnd)
                tag = m_markup.size();
            addText(m_markup.sliced(m_at, tag - m_at));
            m_at = tag;
            if (tag < m_markup.size())
                readTag();
        }
        if (m_text.endsWith(u'\n')) // of the last paragraph
            m_text.chop(1);
        return m_text;
    }

private:
    static constexpr auto linkEnd = "</a>"_L1;

    void readTag()
    {
        const qsizetype end = m_markup.indexOf(u'>', m_at) + 1;
        const QStringView whole = m_markup.sliced(m_at, end - m_at), tag = whole.sliced(1).chopped(1);
        m_at = end;
        qsizetype nameEnd = tag.startsWith(u'/') ? 1 : 0;
        while (nameEnd < tag.size() && tag[nameEnd].isLetter())
            ++nameEnd;
        const QStringView name = tag.first(nameEnd);
        const qsizetype code = name == "img"_L1 ? tag.indexOf(smileyCode) : -1;
        if (name == "/p"_L1)
            m_text += u'\n';
        else if (name == "tab"_L1)
            m_text += u' ';
        else if (name == "a"_L1)
            readLink(tag);
        else if (code >= 0)
            m_text += smileyAt(tag, code).text;
        else if (name != "p"_L1 && name != "span"_L1 && name != "/span"_L1)
            m_text += whole;
    }

    // The address says where a link leads; the words on it could promise another place.
    void readLink(QStringView tag)
    {
        QStringView address = tag.sliced(tag.indexOf(u'"') + 1);
        address.truncate(std::max<qsizetype>(0, address.indexOf(u'"')));
        for (const auto scheme : {"http://"_L1, "https://"_L1}) {
            if (address.startsWith(scheme))
                address = address.sliced(scheme.size());
        }
        addText(address);
        if (m_at <= m_lastLinkEnd)
            m_at = m_markup.indexOf(linkEnd, m_at) + linkEnd.size();
    }

    void addText(QStringView text)
    {
        for (qsizetype at = 0; at < text.size();) {
            const QStringView rest = text.sliced(at);
            if (rest.front() == u'&') {
                at += addEntity(rest);
            } else if (rest.startsWith(smileyCode) && (m_text.isEmpty() || m_text.back().isSpace())) {
                const Smiley smiley = smileyAt(text, at);
                const bool isWord = smiley.end == text.size() || text[smiley.end].isSpace();
                m_text += isWord && !smiley.text.isEmpty() ? smiley.text : text.sliced(at, smiley.end - at);
                at = smiley.end;
            } else {
                m_text += rest.front();
                ++at;
            }
        }
    }

    qsizetype addEntity(QStringView text)
    {
        for (const auto& [character, entity] : entities) {
            if (text.startsWith(entity)) {
                m_text += QChar(character);
                return entity.size();
            }
        }
        m_text += text.front();
        return 1;
    }

    QStringView m_markup;
    qsizetype m_lastTagEnd, m_lastLinkEnd; // nothing is looked for behind them
    qsizetype m_at = 0;
    QString m_text;
};

} // namespace

QString convertSplChactersToSend(QString text)
{
    for (const auto& [character, entity] : entities)
        text.replace(QChar(character), entity);
    return text;
}

QString markupOf(const QString& typed)
{
    return "<p><span>"_L1 + convertSplChactersToSend(typed) + "</span></p>"_L1;
}

QString convertIntoPlainText(QStringView markup) { return Reader(markup).read(); }

} // namespace people

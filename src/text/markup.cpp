/*
 * Reads markup into a Flow and writes a Flow as markup again. Reader goes through the characters
 * once, with a view of what is left and a list of open elements, each of which starts with the
 * looks and link of the one around it; text becomes spans of the current paragraph. Markup that is
 * not well formed gives no Flow, and readOrPlain then shows it as it stands. Writer goes the other
 * way, and what one of them leaves out as a default the other takes for granted. Attributes that
 * are not understood travel along in others, within limits.
 */
#include "text/markup.h"

#include "base/delimited.h"
#include "base/numbers.h"

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

namespace text {

namespace {

constexpr size_t deepest = 100; // elements in each other
constexpr double largestFont = 720;

// "#FF8800" is read as hexadecimal, anything else by its prefix, so "0xFF8800" and "16" work too.
// Only the lower 24 bits stay: "#80FF0000" gives 0xFF0000. A word such as "transparent" gives
// nothing.
std::optional<quint32> readColour(QStringView text)
{
    bool isNumber = false;
    const bool isHex = text.startsWith(u'#');
    const quint32 colour = isHex ? text.sliced(1).toUInt(&isNumber, 16) : text.toUInt(&isNumber, 0);
    return isNumber ? std::optional(colour & 0xFFFFFF) : std::nullopt;
}

// Sizes are brought into 1 to 720: 0 becomes 1 and 5000 becomes 720. As 1.0 is the first argument
// of max, even a NaN would become 1.
std::optional<double> readSize(QStringView text)
{
    const auto size = readNumber(text);
    return size ? std::optional(std::min(std::max(1.0, *size), largestFont)) : std::nullopt;
}

// Used in both directions: apply looks up the word, Writer::align the value.
constexpr std::pair<QLatin1StringView, Format::Alignment> alignments[] = {
    {"start"_L1, Format::Start}, {"end"_L1, Format::End},       {"left"_L1, Format::Left},
    {"right"_L1, Format::Right}, {"center"_L1, Format::Centre}, {"justify"_L1, Format::Justified}};

// Filled up with zeros to six digits: 0xFF becomes "#0000ff".
QString colourText(quint32 colour) { return u"#%1"_s.arg(colour, 6, 16, '0'_L1); }

// The characters that XML 1.0 can hold. Half of a surrogate pair is refused, so whoever goes
// through a QString unit by unit has to let surrogates pass before asking.
bool isAllowed(char32_t character)
{
    if (character < 0x20)
        return character == '\t' || character == '\n' || character == '\r';
    return character < 0xD800 || (character > 0xDFFF && character < 0xFFFE) ||
           (character > 0xFFFF && character < 0x110000);
}

using Attributes = std::vector<std::pair<QStringView, QString>>;

// Names are views, mostly into the markup, and live no longer than it does. Values are copies,
// because their references are decoded.
struct Tag
{
    QStringView name;
    Attributes attributes;
    bool ends = false;    // </p>
    bool isEmpty = false; // <tab/>

    // The first of several with the same name counts. A missing one gives a null string, which the
    // callers treat like an empty one.
    QString value(QLatin1StringView name) const
    {
        const auto found = std::find_if(attributes.begin(), attributes.end(),
                                        [&](const auto& attribute) { return attribute.first == name; });
        return found == attributes.end() ? QString() : found->second;
    }
};

// Tells whether the attribute is one of looks.
bool apply(QStringView name, const QString& value, Format& format)
{
    if (name == "fontWeight"_L1) {
        // Any other word sets false and doesn't leave the field open, so that a span can end what
        // the element around it began. Italic and underline work alike.
        format.bold = value == "bold"_L1;
    } else if (name == "fontStyle"_L1) {
        format.italic = value == "italic"_L1;
    } else if (name == "textDecoration"_L1) {
        format.underline = value == "underline"_L1;
    } else if (name == "color"_L1) {
        // What can't be read leaves the colour open, so it comes from the whole text.
        format.colour = readColour(value);
    } else if (name == "fontSize"_L1) {
        format.size = readSize(value);
    } else if (name == "fontFamily"_L1) {
        format.family = value;
    } else if (name == "baselineShift"_L1) {
        format.baseline = value == "superscript"_L1 ? Format::Superscript
                          : value == "subscript"_L1 ? Format::Subscript
                                                    : Format::Normal;
    } else if (name == "backgroundColor"_L1) {
        // "transparent" is no number and gives a background without a colour, which is how
        // Background ends a highlight.
        format.background = Background{readColour(value)};
    } else if (name == "textAlign"_L1) {
        const auto known = std::find_if(std::begin(alignments), std::end(alignments),
                                        [&](const auto& each) { return each.first == value; });
        // An unknown word counts as not understood, so that keep can pass it on.
        if (known == std::end(alignments))
            return false;
        format.alignment = known->second;
    } else {
        // Known, but not applied here: it needs a background, which may only come with a later
        // attribute.
        return name == "backgroundAlpha"_L1;
    }
    return true;
}

void apply(const Tag& tag, Format& format)
{
    for (const auto& [name, value] : tag.attributes)
        apply(name, value, format);
    // After the loop, since attributes come in any order and a new background colour starts again
    // with an opacity of 1. Alone it changes the background taken over from around. "1.5" counts
    // as 1.
    const auto opacity = readNumber(tag.value("backgroundAlpha"_L1));
    if (opacity && format.background)
        format.background->opacity = std::clamp(*opacity, 0.0, 1.0);
}

// Walks through the markup once. What is open stands in a list, so that nothing recurses.
class Reader
{
public:
    // The markup isn't copied and has to outlive the reader.
    explicit Reader(QStringView markup) : m_rest(markup) {}

    // Each round takes at least one character or gives up, so the loop ends. Empty markup is a
    // Flow without paragraphs, not a failure.
    std::optional<Flow> read()
    {
        while (!m_rest.isEmpty()) {
            if (startsTag()) {
                if (!readTag())
                    return {};
            } else {
                readText();
            }
        }
        // Something was opened and never closed, as in a text that was cut off.
        if (!m_open.empty())
            return {};
        return std::move(m_flow);
    }

private:
    // What an open element hands on to those inside it. Leaving it only takes it off the list, and
    // the looks around it hold again.
    struct Element
    {
        QStringView name;
        Format format;
        QString link;
    };

    // Other clients wrote "<" into texts without escaping it.
    bool startsTag() const
    {
        if (m_rest.size() < 2 || m_rest.front() != u'<')
            return false;
        // So "a < b" and "<3" stay text, while "<b" has to be a tag.
        const QChar next = m_rest[1];
        return next.isLetter() || next == u'/' || next == u'!' || next == u'?';
    }

    bool readTag()
    {
        // Comments have to be asked for before "<!", with which they begin as well.
        if (m_rest.startsWith("<!--"_L1))
            return skipPast("-->"_L1);
        if (m_rest.startsWith("<?"_L1))
            return skipPast("?>"_L1);
        if (m_rest.startsWith("<!"_L1))
            return false; // document types could name files
        const auto tag = parseTag();
        if (!tag)
            return false;
        if (tag->ends)
            return end(tag->name);
        begin(*tag);
        // An element such as <tab/> is opened and closed at once, so it takes the same way as a
        // pair of tags. A hundred open elements are accepted, one more makes the markup
        // unreadable.
        return m_open.size() <= deepest && (!tag->isEmpty || end(tag->name));
    }

    bool skipPast(QLatin1StringView end)
    {
        const qsizetype at = m_rest.indexOf(end);
        if (at >= 0)
            m_rest = m_rest.sliced(at + end.size());
        return at >= 0;
    }

    // On failure part of the tag is already taken, which does no harm because read gives up then.
    std::optional<Tag> parseTag()
    {
        Tag tag;
        m_rest = m_rest.sliced(1);
        tag.ends = take(u'/');
        tag.name = takeName();
        while (!m_rest.isEmpty()) {
            skipBlanks();
            // Asked anew before each attribute, so only a slash right before ">" counts in the
            // end.
            tag.isEmpty = take(u'/');
            if (take(u'>'))
                return tag;
            const QStringView name = takeName();
            skipBlanks();
            // An attribute without a value makes the markup unreadable.
            if (name.isEmpty() || !take(u'='))
                return {};
            skipBlanks();
            const QChar quote = m_rest.isEmpty() ? QChar() : m_rest.front();
            // The search starts behind the opening quote and goes for the same kind, so the other
            // kind may stand within the value.
            const qsizetype end = quote == u'"' || quote == u'\'' ? m_rest.indexOf(quote, 1) : -1;
            if (end < 0)
                return {};
            // For "ab" in quotes the closing one is at 3, and the value is the 2 letters from 1.
            tag.attributes.emplace_back(name, decoded(m_rest.sliced(1, end - 1)));
            m_rest = m_rest.sliced(end + 1);
        }
        return {};
    }

    bool take(QChar character)
    {
        const bool isThere = m_rest.startsWith(character);
        if (isThere)
            m_rest = m_rest.sliced(1);
        return isThere;
    }
    void skipBlanks()
    {
        while (!m_rest.isEmpty() && m_rest.front().isSpace())
            m_rest = m_rest.sliced(1);
    }
    // May give an empty name, without taking anything, if a sign such as ">" comes first.
    QStringView takeName()
    {
        qsizetype length = 0;
        while (length < m_rest.size() && !m_rest[length].isSpace() && !u"<>/=\"'"_s.contains(m_rest[length]))
            ++length;
        const QStringView name = m_rest.first(length);
        m_rest = m_rest.sliced(length);
        const QStringView nameSpace = u"xmlns";
        // "x:span" becomes "span"; without a colon lastIndexOf gives -1 and the whole name stays.
        // Declarations all become "xmlns", or "xmlns:color" would be taken for a colour.
        return name.startsWith(nameSpace) ? nameSpace
                                          : name.sliced(name.lastIndexOf(u':') + 1); // no prefixes
    }

    void begin(const Tag& tag)
    {
        // Asked before anything is added below. Only the outermost element at the very start can
        // speak for the whole text.
        const bool isFirst = m_open.empty() && m_flow.paragraphs.empty();
        // A copy of the element around it, in which the tag then changes only what it names.
        Element element = m_open.empty() ? Element{} : m_open.back();
        element.name = tag.name;
        if (tag.name == "p"_L1) {
            m_flow.paragraphs.emplace_back();
            m_inParagraph = true;
            apply(tag, element.format);
        } else if (tag.name == "span"_L1) {
            apply(tag, element.format);
        } else if (tag.name == "a"_L1) {
            element.link = tag.value("href"_L1);
            apply(tag, element.format);
        }
        // Has to be in the list before add is called, which takes its looks from the last element
        // there.
        m_open.push_back(element);
        if (tag.name == "tab"_L1)
            add(u"\t"_s);
        else if (tag.name == "br"_L1)
            add(u"\n"_s);
        else if (tag.name == "img"_L1)
            paragraph().push_back({{}, element.format, element.link, pictureOf(tag)});
        else if (isFirst && !isKnown(tag.name))
            beginFlow(tag);
    }

    // Not every client calls the path of a picture "source".
    static QString pictureOf(const Tag& tag)
    {
        // An empty "src" doesn't hide a filled "source".
        for (const QString& path : {tag.value("src"_L1), tag.value("source"_L1)}) {
            if (!path.isEmpty())
                return path;
        }
        // Last resort: the first value with a slash in it passes for a path.
        const auto found =
            std::find_if(tag.attributes.begin(), tag.attributes.end(),
                         [](const auto& attribute) { return attribute.second.contains(u'/'); });
        return found == tag.attributes.end() ? QString() : found->second;
    }

    static bool isKnown(QStringView name) { return name == "p"_L1 || name == "span"_L1 || name == "a"_L1; }

    // These looks go to the flow and not to the element, so spans leave them open and don't repeat
    // them. Without a "lineBreak" the text wraps.
    void beginFlow(const Tag& tag)
    {
        apply(tag, m_flow.format);
        m_flow.rightToLeft = tag.value("direction"_L1) == "rtl"_L1;
        m_flow.wraps = tag.value("lineBreak"_L1) != "explicit"_L1;
        for (const auto& [name, value] : tag.attributes)
            keep(name, value);
    }

    // Keeps what write should give back although nothing here uses it, at most 50 attributes with
    // values of up to 200 characters.
    void keep(QStringView name, const QString& value)
    {
        constexpr size_t most = 50;
        constexpr qsizetype longest = 200;
        // Thrown away; apply is only asked whether it knows the attribute.
        Format looks;
        const bool isUnderstood = name == "direction"_L1 || name == "lineBreak"_L1 ||
                                  name == "whiteSpaceCollapse"_L1 || apply(name, value, looks);
        // Writer puts names into the markup as they are, so nothing may pass that could end a name
        // or a tag.
        const bool isName = std::all_of(name.begin(), name.end(), [](QChar character) {
            return character.isLetterOrNumber() || u"-_."_s.contains(character);
        });
        auto& others = m_flow.others;
        // Writing the same name twice in one tag would not be well-formed.
        const bool isTwice =
            std::any_of(others.begin(), others.end(), [&](const auto& other) { return other.first == name; });
        if (!isUnderstood && isName && !isTwice && others.size() < most && value.size() <= longest)
            others.emplace_back(name.toString(), value);
    }

    bool end(QStringView name)
    {
        // Only the innermost element can end, so crossed tags like <p><span></p> make the markup
        // unreadable.
        if (m_open.empty() || m_open.back().name != name)
            return false;
        // Only in a paragraph that is still empty. add replaces this span as soon as there is
        // text.
        if (name == "span"_L1 && m_inParagraph && paragraph().empty())
            paragraph().push_back(
                {{}, m_open.back().format, {}, {}}); // the looks of what will be written there
        m_open.pop_back();
        // Text that follows outside of any "p" gets a new paragraph from paragraph().
        if (name == "p"_L1)
            m_inParagraph = false;
        return true;
    }

    void readText()
    {
        // The first character may itself be a "<" that starts no tag, so the search begins behind
        // it: "<3 you</p>" gives "<3 you". A 0 means that no other "<" follows and all the rest is
        // text.
        const qsizetype length = std::max<qsizetype>(m_rest.indexOf(u'<', 1), 0);
        const QStringView text = length ? m_rest.first(length) : m_rest;
        m_rest = m_rest.sliced(text.size());
        // Between the elements of a whole text there may be blanks that indent them.
        if (m_inParagraph || !text.trimmed().isEmpty())
            add(decoded(text));
    }

    // Opens a paragraph if none is open, so text and pictures without a "p" around them find a
    // place. While m_inParagraph is true there is at least one paragraph.
    Paragraph& paragraph()
    {
        if (!m_inParagraph)
            m_flow.paragraphs.emplace_back();
        m_inParagraph = true;
        return m_flow.paragraphs.back();
    }

    void add(const QString& text)
    {
        const Element around = m_open.empty() ? Element{} : m_open.back();
        Paragraph& spans = paragraph();
        // Such a span only held the looks of an empty paragraph and would now stand in front of
        // the text.
        const bool isEmpty = !spans.empty() && spans.back().text.isEmpty() && spans.back().picture.isEmpty();
        if (isEmpty)
            spans.pop_back();
        // Text arrives in pieces, as tabs, breaks and loose "<" divide it. Pieces that look the
        // same are joined again: "a<tab/>b" becomes one span.
        if (!spans.empty() && spans.back().picture.isEmpty() && spans.back().format == around.format &&
            spans.back().link == around.link)
            spans.back().text += text;
        else
            spans.push_back({text, around.format, around.link, {}});
    }

    static QString decoded(QStringView text)
    {
        QString result;
        result.reserve(text.size());
        while (!text.isEmpty()) {
            const qsizetype reference = text.indexOf(u'&');
            const qsizetype plain = reference < 0 ? text.size() : reference;
            // Characters that XML doesn't allow are dropped. Halves of surrogate pairs pass, since
            // each is looked at alone.
            for (const QChar character : text.first(plain)) {
                if (character.isSurrogate() || isAllowed(character.unicode()))
                    result += character;
            }
            text = text.sliced(plain);
            // At least the "&" itself is taken each time, so this comes to an end.
            if (!text.isEmpty())
                text = text.sliced(decodeReference(text, result));
        }
        return result;
    }

    // At an "&". Tells how much it has taken; what names no character is the text itself.
    static qsizetype decodeReference(QStringView text, QString& result)
    {
        // The "&" and the ";" count too; "&#x1F600;" has 9. Without a limit each loose "&" would
        // be searched to the end of the text.
        constexpr qsizetype longestName = 10;
        static constexpr std::pair<QLatin1StringView, char16_t> names[] = {
            {"lt"_L1, u'<'}, {"gt"_L1, u'>'}, {"amp"_L1, u'&'}, {"quot"_L1, u'"'}, {"apos"_L1, u'\''}};
        const qsizetype end = text.first(std::min(text.size(), longestName)).indexOf(u';');
        // In "&amp;" the ";" is at 4, which leaves the 3 letters from 1.
        const QStringView name = end < 0 ? QStringView() : text.sliced(1, end - 1);
        for (const auto& [known, character] : names) {
            if (name == known) {
                result += QChar(character);
                return end + 1;
            }
        }
        if (name.startsWith(u'#')) {
            const bool isHex = name.startsWith("#x"_L1);
            bool isNumber = false;
            // "#x41" is read from its third character as hexadecimal, "#65" from its second as
            // decimal; both give "A".
            const char32_t character = name.sliced(isHex ? 2 : 1).toUInt(&isNumber, isHex ? 16 : 10);
            if (isNumber && isAllowed(character)) {
                result += QChar::fromUcs4(character);
                return end + 1;
            }
        }
        // Only the "&" is taken and what follows is read as plain text, so an unknown "&nbsp;"
        // stays as it was written.
        result += u'&';
        return 1;
    }

    QStringView m_rest;
    std::vector<Element> m_open;
    Flow m_flow;
    bool m_inParagraph = false;
};

class Writer
{
public:
    QString write(const Flow& flow)
    {
        // Starts anew with each flow. Reader::keep leaves out the attributes written here, so
        // others that it filled can't repeat them.
        m_text = u"<TextFlow whiteSpaceCollapse=\"preserve\""_s;
        attribute("direction"_L1, flow.rightToLeft ? u"rtl"_s : u"ltr"_s);
        attribute("lineBreak"_L1, flow.wraps ? u"toFit"_s : u"explicit"_s);
        attributes(flow.format);
        // Apart from the other looks, because alignment belongs to the whole text or a paragraph
        // and isn't written for a span.
        align(flow.format);
        bool hasMargins = false;
        for (const auto& [name, value] : flow.others) {
            attribute(name, value);
            hasMargins |= name.startsWith("padding"_L1);
        }
        // One margin of its own is enough to leave out all four.
        if (!hasMargins) { // of their own accord other clients would set the text at the very edge
            for (const auto name : {"paddingBottom"_L1, "paddingLeft"_L1, "paddingRight"_L1, "paddingTop"_L1})
                attribute(name, u"10"_s);
        }
        m_text += u'>';
        for (const Paragraph& paragraph : flow.paragraphs) {
            m_text += "<p"_L1;
            // The first span speaks for its paragraph.
            if (!paragraph.empty())
                align(paragraph.front().format);
            m_text += u'>';
            for (const Span& span : paragraph)
                write(span);
            m_text += "</p>"_L1;
        }
        return m_text + "</TextFlow>"_L1;
    }

private:
    void write(const Span& span)
    {
        if (!span.link.isEmpty()) {
            m_text += "<a"_L1;
            attribute("href"_L1, span.link);
            attribute("target"_L1, u"_blank"_s);
            m_text += u'>';
        }
        // A span with a picture is written without its text and looks.
        if (!span.picture.isEmpty()) {
            m_text += "<img"_L1;
            attribute("source"_L1, span.picture);
            attribute("float"_L1, u"none"_s);
            m_text += "/>"_L1;
        } else {
            m_text += "<span"_L1;
            attributes(span.format);
            // Tabs and breaks are replaced after escaping, which would otherwise turn the new tags
            // into text.
            m_text += u'>' + escaped(span.text).replace(u'\t', "<tab/>"_L1).replace(u'\n', "<br/>"_L1) +
                      "</span>"_L1;
        }
        if (!span.link.isEmpty())
            m_text += "</a>"_L1;
    }

    void attributes(const Format& format)
    {
        // Only what is set gets written; fields left open stay open when read again.
        if (format.family)
            attribute("fontFamily"_L1, *format.family);
        if (format.size)
            attribute("fontSize"_L1, numberText(*format.size));
        if (format.bold)
            attribute("fontWeight"_L1, *format.bold ? u"bold"_s : u"normal"_s);
        if (format.italic)
            attribute("fontStyle"_L1, *format.italic ? u"italic"_s : u"normal"_s);
        if (format.underline)
            attribute("textDecoration"_L1, *format.underline ? u"underline"_s : u"none"_s);
        if (format.colour)
            attribute("color"_L1, colourText(*format.colour));
        // "0" is read back as Normal, like any word other than the two named ones.
        if (format.baseline)
            attribute("baselineShift"_L1, *format.baseline == Format::Superscript ? u"superscript"_s
                                          : *format.baseline == Format::Subscript ? u"subscript"_s
                                                                                  : u"0"_s);
        if (format.background) {
            const auto& [colour, opacity] = *format.background;
            attribute("backgroundColor"_L1, colour ? colourText(*colour) : u"transparent"_s);
            // Reading takes a missing opacity for 1.
            if (opacity != 1)
                attribute("backgroundAlpha"_L1, numberText(opacity));
        }
    }

    void align(const Format& format)
    {
        for (const auto& [name, alignment] : alignments) {
            // An open alignment equals none of the values, and nothing is written.
            if (format.alignment == alignment)
                attribute("textAlign"_L1, name);
        }
    }

    void attribute(const auto& name, const QString& value)
    {
        // escaped leaves quotes alone, which would end the value here.
        m_text += u' ' + name + "=\""_L1 + escaped(value).replace(u'"', "&quot;"_L1) + u'"';
    }

    QString m_text;
};

} // namespace

std::optional<Flow> read(QStringView markup) { return Reader(markup).read(); }

// Gives a text in any case. Markup that can't be read becomes one span with its tags visible,
// without the characters that write couldn't give back either.
Flow readOrPlain(QStringView markup)
{
    if (auto flow = read(markup))
        return *std::move(flow);
    QString text = markup.toString();
    text.removeIf(
        [](QChar character) { return !character.isSurrogate() && !isAllowed(character.unicode()); });
    return {.paragraphs = {{Span{text, {}, {}, {}}}}};
}

QString write(const Flow& flow) { return Writer().write(flow); }

// For text between tags; inside attributes quotes have to be replaced as well.
QString escaped(QStringView text)
{
    QString result;
    result.reserve(text.size());
    for (const QChar character : text) {
        switch (character.unicode()) {
        case u'&':
            result += "&amp;"_L1;
            break;
        case u'<':
            result += "&lt;"_L1;
            break;
        case u'>':
            result += "&gt;"_L1;
            break;
        // Written as a reference, so that the mark itself doesn't appear in the markup.
        // Reader::decoded turns it into character 178 again.
        case delimited::mark.unicode():
            result += "&#178;"_L1;
            break;
        default:
            if (character.isSurrogate() || isAllowed(character.unicode()))
                result += character;
        }
    }
    return result;
}

} // namespace text

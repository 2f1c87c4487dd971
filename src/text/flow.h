#pragma once

#include <QString>
#include <optional>
#include <vector>

// Formatted text as a plain value: paragraphs of spans. Chat messages, text boxes and their recordings hold
// it.
namespace text {

struct Background
{
    std::optional<quint32> colour; // none: transparent, which ends a highlight
    double opacity = 1;
    bool operator==(const Background&) const = default;
};

// What a piece of text says of its looks. What it leaves open comes from the whole text.
struct Format
{
    enum Baseline { Normal, Superscript, Subscript };
    // Of the whole paragraph; its first piece counts.
    enum Alignment { Start, End, Left, Right, Centre, Justified };

    std::optional<bool> bold;
    std::optional<bool> italic;
    std::optional<bool> underline;
    std::optional<quint32> colour; // 0xRRGGBB
    std::optional<double> size;
    std::optional<QString> family;
    std::optional<Baseline> baseline;
    std::optional<Background> background;
    std::optional<Alignment> alignment;
    bool operator==(const Format&) const = default;
};

// Hands each field of one format to `act`, together with the same field of another.
template <class Act>
void withEachField(Format& format, const Format& other, const Act& act)
{
    act(format.bold, other.bold);
    act(format.italic, other.italic);
    act(format.underline, other.underline);
    act(format.colour, other.colour);
    act(format.size, other.size);
    act(format.family, other.family);
    act(format.baseline, other.baseline);
    act(format.background, other.background);
    act(format.alignment, other.alignment);
}

struct Span
{
    QString text; // "\n" breaks the line within the paragraph
    Format format;
    QString link;    // the address that the text leads to
    QString picture; // the path of a picture that stands here, without text
    bool operator==(const Span&) const = default;
};

using Paragraph = std::vector<Span>;

struct Flow
{
    std::vector<Paragraph> paragraphs;
    Format format; // of all that says nothing else
    bool rightToLeft = false;
    bool wraps = true; // at the width of its box; otherwise lines end only where they are broken
    // What else its markup says of the whole text, such as its margins. Other clients go by it.
    std::vector<std::pair<QString, QString>> others;
    bool operator==(const Flow&) const = default;
};

constexpr qsizetype longestText = 10000; // of a box on the board, in characters, whatever a record holds

// Drops what is beyond that many characters, paragraph ends too; whether there was more. Another script
// counts like a few of them, and each font beyond the usual number, or script in a font, like many. Letters
// above 200 pixels count by their size, those of endless words in a narrow column by the word's length,
// and small pictures in colour like many.
bool cutAfter(Flow& flow, qsizetype characters, double column = 200);

// A letter of each script in each font, as texts of their own. Once one of them is laid out, Qt has found the
// font for all that look like it.
std::vector<Flow> lettersOfEachFont(const Flow& flow);

QString plainText(const Flow& flow); // a line for each paragraph, without links' addresses and pictures

} // namespace text

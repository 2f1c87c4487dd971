/*
 * Draws a text box from its record: the faint background first, then the text on top. A rich box
 * has its markup stripped, while a plain one is split into text and style marks. Both end in
 * drawText(), which cuts and insets the text.
 */
#include "whiteboard/shapes/writtentext.h"

#include "drawing/ratios.h"

#include <QXmlStreamReader>
#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype longestText = 10000; // characters that are laid out, whatever a record holds

QString withoutMarkup(QStringView markup)
{
    QString text;
    QXmlStreamReader reader(markup.toString());
    // Broken markup also ends the loop, and the text read up to there is kept. One long run can
    // pass the limit, so drawText() cuts again.
    while (!reader.atEnd() && text.size() < longestText) {
        switch (reader.readNext()) {
        case QXmlStreamReader::Characters:
            text += reader.text();
            break;
        case QXmlStreamReader::EndElement:
            if (reader.name() == "p"_L1 || reader.name() == "br"_L1)
                text += u'\n';
            break;
        default:
            break;
        }
    }
    return text;
}

// -1 stands for no colour and is drawn white.
double orWhite(double colour) { return colour == -1 ? 0xFFFFFF : colour; }

} // namespace

void WrittenText::DrawShape()
{
    const QStringView content = ratios::field(shapeInfo->shapeRatios, 4);
    QFont font;
    font.setPixelSize(int(std::clamp(shapeInfo->shapeLineSize, 6.0, 200.0)));
    const bool isRich = shapeInfo->shapeType == "text"_L1;
    QPainterPath background;
    background.addRect(box());
    draw(display::Figure{
        background, {}, display::colour(orWhite(shapeInfo->shapeFillColor), isRich ? 0.1 : 0.7)});
    if (isRich) {
        drawText(withoutMarkup(content), font, 10);
        return;
    }
    // Missing parts read as empty, so "Hi~#~b" is bold, but neither italic nor underlined.
    const QStringList parts = content.toString().split(u"~#~"_s); // text, bold, italic, underline
    font.setBold(parts.value(1) == "b"_L1);
    font.setItalic(parts.value(2) == "i"_L1);
    font.setUnderline(parts.value(3) == "u"_L1);
    drawText(parts.value(0), font, 2);
}

void WrittenText::drawText(const QString& text, QFont font, double margin)
{
    const QRectF room = box().normalized().adjusted(margin, margin, -margin, -margin);
    draw(display::Label{text.left(longestText), room, font,
                        display::colour(orWhite(shapeInfo->shapeLineColor))});
}

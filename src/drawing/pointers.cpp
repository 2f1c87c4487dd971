#include "drawing/pointers.h"

#include <QFontMetricsF>

using namespace Qt::StringLiterals;

namespace drawing {

namespace {

constexpr qsizetype longestName = 40;

QFont nameFont()
{
    QFont font(u"Liberation Sans"_s);
    font.setPixelSize(12);
    font.setBold(true);
    return font;
}

Operations rings(double inner, double width)
{
    QPainterPath dark, light;
    dark.addEllipse(QPointF(), inner, inner);
    light.addEllipse(QPointF(), inner + 2, inner + 2);
    return {display::Figure{dark, display::Line{width, Qt::black}},
            display::Figure{light, display::Line{3, Qt::white}}};
}

} // namespace

display::Figure pointerArrow(double colour)
{
    QPainterPath arrow;
    arrow.addPolygon(QPolygonF{{0, 1}, {13, 1}, {9, 5}, {19, 14}, {14, 20}, {4, 10}, {0, 15}});
    arrow.closeSubpath();
    return {arrow, display::Line{0.5, Qt::white, Qt::FlatCap, Qt::MiterJoin}, display::colour(colour)};
}

Operations pointerName(const QString& name)
{
    const QString shown = name.left(longestName);
    const QSizeF size = QFontMetricsF(nameFont()).size(Qt::TextSingleLine, shown);
    QPainterPath back;
    back.addRoundedRect({{13, 13}, size + QSizeF(4, 2)}, 2, 2);
    return {display::Figure{back, {}, display::colour(0x0E0E0E, 0.6)},
            display::Label{shown, {{15, 14}, size}, nameFont(), Qt::white}};
}

Operations tapRings(std::chrono::milliseconds since)
{
    if (since < tapSteps[0] || since >= tapSteps[3])
        return {};
    return since < tapSteps[1] ? rings(30, 3) : since < tapSteps[2] ? rings(17, 2) : rings(5, 2);
}

} // namespace drawing

#include "drawing/ratios.h"

#include "base/numbers.h"

#include <QStringList>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

struct Proportions
{
    QLatin1StringView type;
    QStringList alone;   // values of a new shape on the canvas
    QStringList inGroup; // of a new member of a group
};

const Proportions* proportionsOf(const QString& type)
{
    static const Proportions kinds[] = {
        {"triangle"_L1, {u"0.5"_s}, {u"0.5"_s}},
        {"parallelogram"_L1, {u"0.4"_s}, {u"0.4"_s}},
        {"trapezium"_L1, {u"0.3"_s}, {u"0.3"_s}},
        {"wedge"_L1, {u"0"_s}, {u"0"_s}},
        {"rightarrow"_L1, {u"0.6"_s, u"0.2"_s}, {u"0.7"_s, u"0.2"_s}},
        {"leftarrow"_L1, {u"0.4"_s, u"0.2"_s}, {u"0.3"_s, u"0.2"_s}},
        {"uparrow"_L1, {u"0.2"_s, u"0.4"_s}, {u"0.2"_s, u"0.3"_s}},
        {"downarrow"_L1, {u"0.2"_s, u"0.6"_s}, {u"0.2"_s, u"0.7"_s}},
        {"cube"_L1, {u"0.3"_s, u"0.3"_s}, {u"0.3"_s, u"0.3"_s}},
        {"cylinder"_L1, {u"0.5"_s, u"0.25"_s}, {u"0.5"_s, u"0.25"_s}},
        {"cone"_L1, {u"0.5"_s, u"0.2"_s}, {u"0.5"_s, u"0.2"_s}},
        {"hexagon"_L1, {u"1"_s, u"0.2"_s}, {u"1"_s, u"0.2"_s}},
    };
    for (const auto& kind : kinds) {
        if (type == kind.type)
            return &kind;
    }
    return nullptr;
}

QStringList ownFields(const QString& type, bool inGroup, const QString& earlier)
{
    const bool isNew = earlier == ratios::none;
    if (const Proportions* kind = proportionsOf(type)) {
        QStringList values = inGroup ? kind->inGroup : kind->alone;
        for (int i = 0; !isNew && i < values.size(); ++i) {
            const auto kept = readNumber(ratios::field(earlier, 4 + i));
            if (kept && std::isfinite(*kept))
                values[i] = ratios::chop(*kept);
        }
        return values;
    }
    if (type.contains("Smiley"_L1))
        return {type};
    const bool isStroke = type == "freehand"_L1 || type == "hl"_L1 || type == "eraser"_L1;
    if (isStroke && isNew)
        return {};
    if (isStroke || type == "text"_L1 || type == "content"_L1)
        return {isNew ? QString() : ratios::field(earlier, 4).toString()};
    if (type == "textLanguage"_L1 && !inGroup)
        return {isNew ? u"~#~n~#~n~#~n"_s : ratios::field(earlier, 4).toString()};
    return {};
}

double fraction(double part, double whole) { return whole == 0 ? 0 : part / whole; }

} // namespace

QString ratios::generate(const QString& type, QPointF start, QPointF end, const Frame& frame,
                         const QString& earlier)
{
    const double width = frame.size.width();
    const double height = frame.size.height();
    const QPointF origin = frame.ofGroup ? QPointF(-width / 2, -height / 2) : QPointF();
    QStringList fields = {
        chop(fraction(start.x() - origin.x(), width)), chop(fraction(start.y() - origin.y(), height)),
        chop(fraction(end.x() - origin.x(), width)), chop(fraction(end.y() - origin.y(), height))};
    return (fields + ownFields(type, frame.ofGroup, earlier)).join(mark);
}

QString ratios::chop(double value, int digits) { return numberText(value, digits); }

double ratios::proportion(const QString& type, QStringView ratios, int index)
{
    constexpr double largest = 1000; // what a hostile record may ask to paint
    const Proportions* kind = proportionsOf(type);
    if (!kind || index - 4 >= kind->alone.size())
        return qQNaN();
    const auto value = readNumber(field(ratios, index));
    return value && std::abs(*value) <= largest ? *value : kind->alone[index - 4].toDouble();
}

QStringView ratios::field(QStringView ratios, int index)
{
    for (int i = 0; i < index; ++i) {
        const qsizetype end = ratios.indexOf(mark);
        if (end < 0)
            return {};
        ratios = ratios.sliced(end + mark.size());
    }
    const qsizetype end = ratios.indexOf(mark);
    return end < 0 ? ratios : ratios.first(end);
}

QPointF ratios::start(const QString& ratios, QSizeF size)
{
    return {readNumber(field(ratios, 0)).value_or(qQNaN()) * size.width(),
            readNumber(field(ratios, 1)).value_or(qQNaN()) * size.height()};
}

QPointF ratios::end(const QString& ratios, QSizeF size)
{
    return {readNumber(field(ratios, 2)).value_or(qQNaN()) * size.width(),
            readNumber(field(ratios, 3)).value_or(qQNaN()) * size.height()};
}

QString pointText(QPointF point) { return numberText(point.x()) + u':' + numberText(point.y()); }

QPointF convertToPoint(const QString& text)
{
    if (text.isEmpty())
        return {};
    return {readNumber(text.section(u':', 0, 0)).value_or(qQNaN()),
            readNumber(text.section(u':', 1, 1)).value_or(qQNaN())};
}

bool isFinite(QPointF point) { return std::isfinite(point.x()) && std::isfinite(point.y()); }

bool isOnPaper(QPointF point)
{
    return std::abs(point.x()) < farAway && std::abs(point.y()) < farAway; // false for what is no number
}

QString strokePoints(const std::vector<QPointF>& points, QPointF centre, QSizeF size)
{
    QString text;
    text.reserve(qsizetype(points.size()) * 16);
    for (const QPointF point : points) {
        const QPointF offset = point - centre;
        const bool isDot = offset.isNull() && size.width() == 0 && size.height() == 0;
        const double x = isDot ? 0.1 : fraction(offset.x(), size.width());
        const double y = isDot ? 0.1 : fraction(offset.y(), size.height());
        text += numberText(x, 4) + u':' + numberText(y, 4) + u';';
    }
    return text;
}

#include "whiteboard/shapes/ratiofield.h"

#include "base/numbers.h"

#include <cmath>

QStringView ratioField(QStringView ratios, int index)
{
    static constexpr QStringView separator = u"~&~";
    for (int i = 0; i < index; ++i) {
        const qsizetype end = ratios.indexOf(separator);
        if (end < 0)
            return {};
        ratios = ratios.sliced(end + separator.size());
    }
    const qsizetype end = ratios.indexOf(separator);
    return end < 0 ? ratios : ratios.first(end);
}

double readProportion(QStringView ratios, int index, double ofNewShape)
{
    const double value = readNumber(ratioField(ratios, index)).value_or(ofNewShape);
    return std::abs(value) <= 1000 ? value : ofNewShape;
}

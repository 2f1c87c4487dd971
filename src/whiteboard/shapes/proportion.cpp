#include "whiteboard/shapes/proportion.h"

#include "base/numbers.h"
#include "whiteboard/workspace/ratios.h"

#include <cmath>

double readProportion(QStringView ratios, int index, double ofNewShape)
{
    const double value = readNumber(ratios::field(ratios, index)).value_or(ofNewShape);
    return std::abs(value) <= 1000 ? value : ofNewShape;
}
